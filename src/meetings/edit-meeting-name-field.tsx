import { Box, InputBase, Tooltip } from '@mui/material';
import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { LONGEST_MEETING_NAME } from '../core/text-limits.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { HIDDEN_FROM_SIGHT } from '../ui/hidden-from-sight.ts';
import { hasVisibleText } from '../ui/text.ts';
import { guardPage } from '../ui/typed-text/page-guard.ts';
import { withoutMark } from './made-up-names.ts';

interface Props {
  /** The meeting's current name. */
  meetingDescription: string;
  /** Whether the service made the name up. */
  isDescriptionGenerated: boolean;
  /** Saves a new name. When it rejects, the field keeps the text. */
  onRename: (name: string) => Promise<unknown>;
  /** Called when Enter is pressed without a name. */
  onMissingName: () => void;
  disabled?: boolean;
}

/** A meeting's name as an editable heading. Saves on Enter and when the field loses focus or goes. */
export function EditMeetingNameField({
  meetingDescription: storedName,
  isDescriptionGenerated,
  onRename,
  onMissingName,
  disabled = false,
}: Props) {
  const meetingDescription = withoutMark(storedName);
  const [text, setText] = useState(meetingDescription);
  /** The name that an emptied field returns to. */
  const [accepted, setAccepted] = useState(meetingDescription);
  const [isFocused, setIsFocused] = useState(false);
  const [isHovered, setIsHovered] = useState(false);
  /** The name sent last. Enter is followed by a loss of focus, and the two must save only once. */
  const sent = useRef(meetingDescription);
  const saving = useRef<Promise<unknown>>(undefined);
  const [isSaving, setIsSaving] = useState(false);
  const isActive = !disabled && (isFocused || isHovered);

  // Colleagues and the service rename meetings too; their name replaces the text unless the member has
  // changed it, or just set it back.
  const [known, setKnown] = useState(meetingDescription);
  if (known !== meetingDescription) {
    setKnown(meetingDescription);
    if (text === known && !isSaving) setText(meetingDescription);
    if (accepted === known) setAccepted(meetingDescription);
  }
  useEffect(() => {
    if (!isSaving) sent.current = meetingDescription;
  }, [meetingDescription, isSaving]);

  const commit = async (isEntered: boolean) => {
    const name = text.trim();
    if (!hasVisibleText(name)) {
      if (isEntered) onMissingName();
      setText(accepted);
      return;
    }
    if (name === sent.current) return;
    sent.current = name;
    setIsSaving(true);
    const save = Promise.resolve(saving.current).then(() => onRename(name));
    const done = save.then(
      () => setAccepted(name),
      () => {},
    );
    saving.current = done;
    await done;
    if (saving.current === done) setIsSaving(false);
  };
  // A field that goes with its page never loses the focus, and may still hold a name that couldn't be saved before.
  const commitRest = useEffectEvent(() => void commit(false));
  useEffect(() => () => commitRest(), []);
  // A field that was left still holds its name until that is saved.
  const isChanged = isFocused || text !== accepted;
  const isUnsaved = isChanged && hasVisibleText(text) && text.trim() !== meetingDescription;
  useEffect(() => (isUnsaved ? guardPage() : undefined), [isUnsaved]);

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    void commit(true);
  };

  return (
    <>
      {/* The heading for screen readers, which the field alone would not be. */}
      <Box component="h1" sx={HIDDEN_FROM_SIGHT}>
        {meetingDescription}
      </Box>
      <Tooltip
        title="AI Renamed"
        placement="bottom-start"
        open={isDescriptionGenerated && isHovered && !isFocused}
      >
        <InputBase
          fullWidth
          // Long names take several lines, as on phones: a field can't show that its text goes on.
          multiline
          name="Edit Meeting name"
          readOnly={disabled}
          value={text}
          onChange={({ target }) => setText(target.value.replace(/\s*\n\s*/g, ' '))}
          onFocus={() => {
            if (disabled) return;
            setIsFocused(true);
            setAccepted(text);
          }}
          onBlur={() => {
            if (disabled) return;
            setIsFocused(false);
            void commit(false);
          }}
          onKeyDown={disabled ? undefined : onKeyDown}
          onMouseEnter={() => setIsHovered(true)}
          onMouseLeave={() => setIsHovered(false)}
          slotProps={{ input: { 'aria-label': 'Edit Meeting name', maxLength: LONGEST_MEETING_NAME } }}
          endAdornment={isActive && <AppIcon icon="mdi:pencil-outline" sx={{ color: 'text.secondary' }} />}
          sx={{
            px: 1,
            ml: -1,
            border: 1,
            borderRadius: 1,
            borderColor: isActive ? 'purpleBase.80' : 'transparent',
            bgcolor: isActive ? 'purpleBase.98' : undefined,
            fontFamily: '"SourceSerif4", Arial',
            fontSize: { xs: 24, sm: 30 },
            fontWeight: 600,
            fontStyle: isDescriptionGenerated ? 'italic' : undefined,
            lineHeight: 1.25,
          }}
        />
      </Tooltip>
    </>
  );
}
