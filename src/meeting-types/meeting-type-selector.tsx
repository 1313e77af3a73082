import { Box, Chip, Stack } from '@mui/material';
import type { ReactNode } from 'react';
import { LogoMark } from '../core/logo.tsx';
import { LabelledRow } from '../ui/labelled-row.tsx';
import { SearchableMenu } from '../ui/menus/searchable-menu.tsx';
import type { MeetingType } from './meeting-types.ts';
import { PersonalMeetingTypeChip } from './personal-meeting-type-chip.tsx';

/** A meeting type as an option; "general" is the id of the built-in one. */
export interface MeetingTypeOption {
  id: string;
  name: string;
  /** "account" marks a personal type. */
  scope: MeetingType['scope'];
  /** Name of the member who made the type, for types that the reader's own list lacks. */
  owner?: string;
  disabled?: boolean;
}

/** The built-in type; the service stores it as no type. */
export const GENERAL: MeetingTypeOption = { id: 'general', name: 'General', scope: 'team' };

/** The meeting's fields that hold the predicted type. */
interface Prediction {
  tags: string[];
  embeddingPredictedMeetingTypeId: string;
  /** Confidence from 0 to 100. */
  embeddingPredictedConfidence?: number;
}

interface MenuProps {
  selectedMeetingType?: MeetingTypeOption | null;
  meetingTypeOptions: MeetingTypeOption[];
  onChangeMeetingType: (id: string) => void;
  isSaving: boolean;
  isDisabled?: boolean;
  /** The meeting whose predicted type is marked with a chip; without it there is no chip. */
  meeting?: Prediction;
  /** Whether the team has predictions switched on. */
  isAutoAssignEnabled?: boolean;
}

/** Menu with the types that a meeting can have, and the one that it has. */
export function MeetingTypeMenu({
  selectedMeetingType,
  meetingTypeOptions,
  onChangeMeetingType,
  isSaving,
  isDisabled,
  meeting,
  isAutoAssignEnabled,
}: MenuProps) {
  const renderChips = ({ id }: { id: string }) => {
    const option = meetingTypeOptions.find((each) => each.id === id);
    const isPersonal = option?.scope === 'account';
    const isPredicted = isAutoAssignEnabled && meeting?.embeddingPredictedMeetingTypeId === id;
    if (!isPersonal && !option?.owner && !isPredicted) return null;
    return (
      <Stack direction="row" sx={{ flexShrink: 0, gap: 0.5 }}>
        {isPersonal && <PersonalMeetingTypeChip />}
        {option?.owner && <MeetingTypeOwnerChip name={option.owner} />}
        {isPredicted && <PredictionChip meeting={meeting} iconOnly={isPersonal || Boolean(option?.owner)} />}
      </Stack>
    );
  };
  return (
    <SearchableMenu
      label="Meeting Type"
      placeholder="Select a Meeting Type"
      value={selectedMeetingType}
      options={meetingTypeOptions}
      isRequired
      onChange={(option) => {
        if (option && option.id !== selectedMeetingType?.id) onChangeMeetingType(option.id);
      }}
      saving={isSaving}
      disabled={isDisabled}
      renderOptionEndAdornment={renderChips}
      disableAdornmentBgColor
    />
  );
}

interface Props extends MenuProps {
  /** Chips about the current type, beside the menu. */
  children?: ReactNode;
}

/** The menu with its label. */
export const MeetingTypeSelector = ({ children, ...menu }: Props) => (
  <LabelledRow label="Meeting Type:">
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 }}>
      <Box sx={{ flex: '1 1 240px', minWidth: 0 }}>
        <MeetingTypeMenu {...menu} />
      </Box>
      {children}
    </Box>
  </LabelledRow>
);

export function MeetingTypeOwnerChip({ name }: { name: string }) {
  return <Chip size="small" label={name} sx={{ bgcolor: 'greyBase.50', color: 'common.white' }} />;
}

/** Mark of the predicted type; shows the confidence if the service set the type itself. */
export function PredictionChip({ meeting, iconOnly = false }: { meeting: Prediction; iconOnly?: boolean }) {
  const { tags, embeddingPredictedConfidence: confidence } = meeting;
  const share =
    tags.includes('meeting_type_auto') && typeof confidence === 'number'
      ? ` -  ${Math.round(confidence)}%`
      : '';
  return (
    <Chip
      size="small"
      variant="outlined"
      color="success"
      aria-label={iconOnly ? 'Predicted' : undefined}
      icon={<LogoMark />}
      label={iconOnly ? '' : `Predicted${share}`}
      sx={{
        height: 20,
        fontWeight: 600,
        whiteSpace: 'pre',
        '& .MuiChip-label': { px: iconOnly ? 0.25 : 0.75 },
      }}
    />
  );
}
