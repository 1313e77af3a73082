import { Autocomplete, Box, Chip, FormControlLabel, Stack, Switch, TextField } from '@mui/material';
import { type ComponentProps, useState } from 'react';
import { AppIcon } from '../../ui/app-icon.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { HelpSign } from '../../ui/form/field-label.tsx';
import { containsText } from '../../ui/text.ts';
import { useHeldText } from '../../ui/typed-text/held-text.ts';
import { getTypeChipLabel, type PersonField } from '../field-types.ts';
import { REQUIRED_LABEL } from './custom-field-dialogs.tsx';
import { addField, useSetFields } from './person-fields.ts';

interface Props {
  teamId: string;
  /** Suggested fields that the team doesn't have yet. */
  suggestions: PersonField[];
  onClose: () => void;
  /** Called when the member wants to create a field that isn't suggested. */
  onFieldDialogOpen: () => void;
}

/** Entries of the list that are not fields. */
const NONE = 'No matching results found';
const CREATE = 'Create a New Field with Your Input';
type Entry = PersonField | string;

const isField = (entry: Entry): entry is PersonField => typeof entry === 'object';
const labelOf = (entry: Entry) => (isField(entry) ? entry.label : entry);

/** Dialog that adds a field from the service's suggestions. */
export function AddFieldDialog({ teamId, suggestions, onClose, onFieldDialogOpen }: Props) {
  const { mutate } = useSetFields(teamId);
  const [text, setText] = useState('');
  const [selectedField, setSelectedField] = useState<PersonField>();
  const [nullable, setNullable] = useState(false);
  const [isListOpen, setIsListOpen] = useState(false);
  const label = text.trim();
  useHeldText(label !== '');

  const choose = (entry: Entry) => {
    if (entry === CREATE) onFieldDialogOpen();
    if (!isField(entry)) return;
    setSelectedField(entry);
    setNullable(entry.validation.nullable);
  };
  const handleAddField = () => {
    if (!selectedField || !label) return;
    const validation = { ...selectedField.validation, nullable };
    const change = addField({ ...selectedField, label, value: '', validation });
    return mutate({ change, success: `Field ${label} created successfully` }, { onSuccess: onClose });
  };

  return (
    <DialogFrame
      title="Add a Field"
      onClose={onClose}
      dividers
      submitLabel="Add Field"
      canSubmit={selectedField !== undefined && label !== ''}
      onSubmit={handleAddField}
      aside={
        selectedField && (
          <FormControlLabel
            control={<Switch size="small" checked={!nullable} onChange={(_, isOn) => setNullable(!isOn)} />}
            label={REQUIRED_LABEL}
          />
        )
      }
    >
      <Stack sx={{ gap: 2 }}>
        <Autocomplete<Entry, false, true, true>
          freeSolo
          disableClearable
          openOnFocus
          open={isListOpen}
          onOpen={() => setIsListOpen(true)}
          // A press into the field leaves the list open, which had opened by itself.
          onClose={(_, reason) => setIsListOpen(reason === 'toggleInput')}
          options={suggestions}
          inputValue={text}
          onInputChange={(_, newText) => setText(newText)}
          onChange={(_, entry) => choose(entry)}
          getOptionLabel={labelOf}
          getOptionKey={(entry) => (isField(entry) ? entry.key : entry)}
          getOptionDisabled={(entry) => entry === NONE}
          filterOptions={(entries) => {
            const found = entries.filter((entry) => containsText(labelOf(entry), text));
            return [...(found.length > 0 ? found : [NONE]), CREATE];
          }}
          renderOption={({ key, ...item }, entry) => (
            <Suggestion key={key} {...item} entry={entry} text={text} />
          )}
          renderInput={(params) => (
            <TextField
              {...params}
              autoFocus
              label={
                <WithHelp text="This is how the field will appear in the person record. Keep it short and clear.">
                  Field Label
                </WithHelp>
              }
              placeholder="e.g., Compensation expectation, willingness to ..."
              slotProps={{
                ...params.slotProps,
                input: { ...params.slotProps.input, endAdornment: <AppIcon icon="mdi:magnify" /> },
              }}
            />
          )}
        />
        {selectedField && (
          <TextField
            fullWidth
            disabled
            label={
              <WithHelp text="Choose the format you want this field to store: text, number, boolean etc. (Here: let's list all the options we have currently)">
                Field Type
              </WithHelp>
            }
            value={getTypeChipLabel(selectedField.validation.type)}
          />
        )}
      </Stack>
    </DialogFrame>
  );
}

const WithHelp = ({ text, children }: { text: string; children: string }) => (
  <Box component="span" sx={{ display: 'inline-flex', alignItems: 'center', gap: 0.5 }}>
    {children}
    <HelpSign message={text} />
  </Box>
);

interface SuggestionProps extends ComponentProps<'li'> {
  entry: Entry;
  /** Typed text, which is marked in the label. */
  text: string;
}

function Suggestion({ entry, text, ...item }: SuggestionProps) {
  if (!isField(entry)) {
    return (
      <Box component="li" {...item} sx={{ gap: 1, ...(entry === CREATE && CREATE_LOOKS) }}>
        {entry === CREATE && <AppIcon icon="mdi:plus" />}
        {entry}
      </Box>
    );
  }
  const found = entry.label.toLowerCase().indexOf(text.toLowerCase());
  // A label that is found although it is written in another way has no mark.
  const start = found < 0 ? entry.label.length : found;
  const [before, typed, after] = [
    entry.label.slice(0, start),
    entry.label.slice(start, start + text.length),
    entry.label.slice(start + text.length),
  ];
  return (
    <li {...item}>
      <Box component="span" sx={{ flexGrow: 1 }}>
        {before}
        <Box component="mark" sx={{ color: 'inherit', bgcolor: 'purpleBase.96' }}>
          {typed}
        </Box>
        {after}
      </Box>
      <Chip size="small" label={getTypeChipLabel(entry.validation.type)} />
    </li>
  );
}

const CREATE_LOOKS = { borderTop: 1, borderColor: 'divider', color: 'primary.main', fontWeight: 600 };
