import { Stack, ToggleButton, ToggleButtonGroup, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { PERMISSION_TOOLTIP } from '../core/permissions.tsx';
import { DETAIL_BUTTONS } from '../meeting-types/note-category.ts';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';
import { Explained } from '../ui/explained.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { SCROLLS_AWAY_WHEN_LOW } from '../ui/low-window.ts';
import { SteadyButton } from '../ui/steady-button.tsx';

const PRIVATE_MAIL_TOOLTIP = 'Notes cannot be emailed for private meetings.';

interface Props {
  readOnly: boolean;
  isPrivate: boolean;
  /** Reason why the notes stay out of the tracking system; empty if they don't. */
  pushRefusal: string;
  /** Style of the notes; null for none. */
  detailLevel: number | null;
  isChangingLevel: boolean;
  isMailing: boolean;
  isSaving: boolean;
  /** Whether something is unsaved, or saved but not pushed. */
  isSaveDue: boolean;
  /** Whether pushing has a button of its own, instead of following each save. */
  isPushedByHand: boolean;
  hasRecord: boolean;
  onAdd: () => void;
  onChangeLevel: (level: number) => void;
  onMail: () => void;
  onCopyAll: () => void;
  onPush: () => void;
  onSave: () => void;
}

/** The actions for all notes of a meeting. */
export function NotesToolbar(props: Props) {
  const { readOnly, isPrivate, pushRefusal, isSaving, isSaveDue, isPushedByHand, hasRecord } = props;
  const forbidden = readOnly ? PERMISSION_TOOLTIP : '';
  return (
    <Stack
      direction="row"
      sx={(theme) => ({
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: 1,
        // Sticks below the frame's bar, over the notes that scroll under it.
        position: 'sticky',
        top: 73,
        zIndex: 2,
        py: 1,
        bgcolor: 'background.default',
        ...SCROLLS_AWAY_WHEN_LOW,
        // The column is narrow here, and all buttons must stay in one line.
        [theme.breakpoints.between('lg', isPushedByHand ? 'xl' : 1350)]: {
          gap: 0.5,
          '& .MuiButton-root': { px: 1, letterSpacing: 0 },
        },
      })}
    >
      <Typography variant="h3" component="h2" sx={{ flexGrow: 1 }}>
        Database Notes
      </Typography>
      <IconButtonTooltip
        title={forbidden || 'Add a database note'}
        aria-label="Add Note Category"
        disabled={readOnly}
        onClick={props.onAdd}
      >
        <AppIcon icon="mdi:plus" />
      </IconButtonTooltip>
      <NoteStyle {...props} />
      <WideButton
        label="Email Notes to Me"
        icon="material-symbols:mail-outline"
        tooltip={forbidden || (isPrivate ? PRIVATE_MAIL_TOOLTIP : '')}
        loading={props.isMailing}
        disabled={readOnly || isPrivate || props.isMailing}
        onClick={props.onMail}
      />
      <WideButton label="Copy all" icon="material-symbols:copy-all-outline" onClick={props.onCopyAll} />
      {isPushedByHand && (
        <Explained by={forbidden || pushRefusal}>
          <SteadyButton
            size="small"
            variant="outlined"
            disabled={readOnly || pushRefusal !== '' || !hasRecord || isSaving}
            onClick={props.onPush}
          >
            Push to ATS
          </SteadyButton>
        </Explained>
      )}
      <Explained by={forbidden}>
        <LoadingButton
          size="small"
          variant="contained"
          loading={isSaving}
          disabled={readOnly || !isSaveDue || isSaving}
          onClick={props.onSave}
        >
          {isPushedByHand ? 'Save' : 'Save & Update'}
        </LoadingButton>
      </Explained>
    </Stack>
  );
}

function NoteStyle({ readOnly, detailLevel, isChangingLevel, onChangeLevel }: Props) {
  return (
    <Explained by={readOnly ? PERMISSION_TOOLTIP : ''}>
      <ToggleButtonGroup size="small" aria-label="Note style" value={detailLevel} disabled={readOnly}>
        {DETAIL_BUTTONS.map(({ value, label, icon }) => (
          <ToggleButton
            key={value}
            value={value}
            aria-label={label}
            // Only looks disabled meanwhile, to keep the focus.
            aria-disabled={isChangingLevel || undefined}
            className={isChangingLevel ? 'Mui-disabled' : undefined}
            onClick={() => !isChangingLevel && onChangeLevel(value)}
          >
            <AppIcon icon={icon} fontSize="small" />
          </ToggleButton>
        ))}
      </ToggleButtonGroup>
    </Explained>
  );
}

interface WideButtonProps {
  label: string;
  icon: IconName;
  tooltip?: string;
  loading?: boolean;
  disabled?: boolean;
  onClick: () => void;
}

/** Button that shows only its icon in narrow windows. */
function WideButton({ label, icon, tooltip = '', ...button }: WideButtonProps) {
  const isWide = useMediaQuery('(min-width: 650px)', { noSsr: true });
  const picture = <AppIcon icon={icon} fontSize="small" />;
  return (
    <Explained by={tooltip}>
      <LoadingButton
        {...button}
        size="small"
        variant={isWide ? 'outlined' : 'outlined-icon'}
        color="grey"
        aria-label={label}
        startIcon={isWide && picture}
      >
        {isWide ? label : !button.loading && picture}
      </LoadingButton>
    </Explained>
  );
}
