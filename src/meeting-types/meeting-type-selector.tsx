import { Box, Chip, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { LogoMark } from '../core/logo.tsx';
import { SearchableMenu } from '../ui/menus/searchable-menu.tsx';
import type { MeetingType } from './meeting-types.ts';
import { PersonalMeetingTypeChip } from './personal-meeting-type-chip.tsx';

/** One choice of a meeting's type; "general" is the id of the built-in one. */
export interface MeetingTypeOption {
  id: string;
  name: string;
  /** "account" marks a personal type. */
  scope: string;
  /** The member who made the type, where the reader's own list lacks it. */
  owner?: string;
  disabled?: boolean;
}

/** The built-in type, which the service knows as none at all. */
export const GENERAL: MeetingTypeOption = { id: 'general', name: 'General', scope: 'team' };

export const toMeetingTypeOptions = (types: MeetingType[]): MeetingTypeOption[] => [
  GENERAL,
  ...types.map(({ $id, name, scope }) => ({ id: $id, name, scope })),
];

/** What the service predicted for a meeting. */
interface Prediction {
  tags: string[];
  embeddingPredictedMeetingTypeId: string;
  /** From 0 to 100. */
  embeddingPredictedConfidence?: number;
}

interface Props {
  selectedMeetingType?: MeetingTypeOption | null;
  meetingTypeOptions: MeetingTypeOption[];
  onChangeMeetingType: (id: string) => void;
  isSaving: boolean;
  isDisabled?: boolean;
  /** Gives the chip that marks the predicted type; without it none is shown. */
  meeting?: Prediction;
  /** The team has predictions switched on. */
  isAutoAssignEnabled?: boolean;
  /** Chips that tell about the current type; they stand beside the menu. */
  children?: ReactNode;
}

export function MeetingTypeSelector({
  selectedMeetingType,
  meetingTypeOptions,
  onChangeMeetingType,
  isSaving,
  isDisabled,
  meeting,
  isAutoAssignEnabled,
  children,
}: Props) {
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
    <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', gap: 1 }}>
      <Typography variant="body2" noWrap sx={{ fontWeight: 600, flexShrink: 0 }}>
        Meeting Type:
      </Typography>
      <Box
        sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1, width: '68%', minWidth: 0 }}
      >
        <Box sx={{ flex: '1 1 160px', minWidth: 0 }}>
          <SearchableMenu
            label="Meeting Type"
            placeholder="Select a Meeting Type"
            value={selectedMeetingType}
            options={meetingTypeOptions}
            onChange={(option) => {
              if (option && option.id !== selectedMeetingType?.id) onChangeMeetingType(option.id);
            }}
            saving={isSaving}
            disabled={isDisabled}
            renderOptionEndAdornment={renderChips}
            disableAdornmentBgColor
          />
        </Box>
        {children}
      </Box>
    </Stack>
  );
}

/** Names the member to whom a type belongs. */
export function MeetingTypeOwnerChip({ name }: { name: string }) {
  return <Chip size="small" label={name} sx={{ bgcolor: 'greyBase.50', color: 'common.white' }} />;
}

/** Marks the type that the service predicted, with its confidence when it has set the type itself. */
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
