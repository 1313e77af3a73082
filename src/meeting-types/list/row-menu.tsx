import CircularProgress from '@mui/material/CircularProgress';
import Divider from '@mui/material/Divider';
import ListItemIcon from '@mui/material/ListItemIcon';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useAccountContext } from '../../core/account.tsx';
import { appRoutes } from '../../core/app-routes.ts';
import { ReadOnlyTooltip, usePermissions } from '../../core/permissions.tsx';
import { AppIcon, type IconName } from '../../ui/app-icon.tsx';
import { ConfirmDialog } from '../../ui/confirm-dialog.tsx';
import {
  useCloneMeetingType,
  useDeleteMeetingType,
  useSetDefaultMeetingType,
  useUpdateMeetingType,
} from '../meeting-type-changes.ts';
import type { MeetingType } from '../meeting-types.ts';
import { getMeetingTypeScope } from '../type-rules.ts';

interface Action {
  label: string;
  icon: IconName;
  isAllowed: boolean;
  isShown?: boolean;
  run: () => void;
}

/** What the member can do with a meeting type. */
function useTypeActions(teamId: string, type: MeetingType) {
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  const navigate = useNavigate();
  const clone = useCloneMeetingType();
  const remove = useDeleteMeetingType();
  const setDefault = useSetDefaultMeetingType();
  const archive = useUpdateMeetingType(
    ({ disabled }) => `Meeting type ${disabled ? 'archived' : 'unarchived'} successfully`,
  );
  const convert = useUpdateMeetingType(
    ({ scope }) => `Meeting type changed to ${scope === 'team' ? 'team wide' : 'personal'} successfully`,
  );
  const [question, setQuestion] = useState<'delete' | 'convert'>();

  const accountId = account?.$id ?? '';
  const may = (action: 'edit' | 'delete') => hasScope(getMeetingTypeScope(action, type.createdBy, accountId));
  const canEdit = may('edit');
  const canEditTeam = hasScope('meeting-types.edit_team');
  const ids = { teamId, meetingTypeId: type.$id };
  const isTeamWide = type.scope === 'team';

  const actions: Action[] = [
    {
      label: 'Edit',
      icon: 'mdi:pencil-outline',
      isAllowed: canEdit,
      run: () => navigate(appRoutes.meetingType(teamId, type.$id)),
    },
    {
      label: 'Clone as Personal',
      icon: 'mdi:content-copy',
      isAllowed: hasScope('meeting-types.edit'),
      isShown: !type.disabled,
      run: () => clone.mutate({ ...ids, cloneScope: 'account' }),
    },
    {
      label: 'Clone for Team',
      icon: 'mdi:content-copy',
      isAllowed: canEditTeam,
      isShown: !type.disabled,
      run: () => clone.mutate({ ...ids, cloneScope: 'team' }),
    },
    {
      label: type.disabled ? 'Unarchive' : 'Archive',
      icon: type.disabled ? 'mdi:archive-arrow-up-outline' : 'mdi:archive-outline',
      isAllowed: canEdit,
      run: () => archive.mutate({ ...ids, disabled: !type.disabled }),
    },
    {
      label: 'Convert to Team Wide',
      icon: 'mdi:account-group-outline',
      isAllowed: hasScope('meeting-types:team-wide.edit'),
      isShown: !type.disabled && !isTeamWide,
      run: () => convert.mutate({ ...ids, scope: 'team' }),
    },
    {
      label: 'Convert Back to Personal',
      icon: 'mdi:account-outline',
      isAllowed: canEdit,
      isShown: !type.disabled && isTeamWide && type.createdBy === accountId,
      run: () => setQuestion('convert'),
    },
    {
      label: type.default ? 'Remove as Default' : 'Set as Default',
      icon: type.default ? 'mdi:star' : 'mdi:star-outline',
      isAllowed: canEditTeam,
      isShown: !type.disabled,
      run: () => setDefault.mutate({ teamId, meetingTypeId: type.default ? undefined : type.$id }),
    },
  ];
  const deleteType = () => remove.mutate(ids);
  return {
    actions: actions.filter(({ isShown = true }) => isShown),
    // Others lose a type of the team, too.
    askToDelete: may('delete') && (isTeamWide ? () => setQuestion('delete') : deleteType),
    isPending: [clone, remove, setDefault, archive, convert].some((change) => change.isPending),
    dialog: question && (
      <QuestionDialog
        question={question}
        onClose={() => setQuestion(undefined)}
        onConfirm={question === 'delete' ? deleteType : () => convert.mutate({ ...ids, scope: 'account' })}
      />
    ),
  };
}

const QUESTIONS = {
  delete: {
    title: 'Delete Meeting Type',
    text: 'Are you sure you want to delete this meeting type? All meetings across the team where this meeting type is used will be affected. This action cannot be undone.',
  },
  convert: {
    title: 'Convert to Personal',
    text: 'Are you sure you want to convert this meeting type back to personal? Meetings from team members using this type will be affected, your own meetings will not.',
  },
};

interface QuestionDialogProps {
  question: keyof typeof QUESTIONS;
  onClose: () => void;
  onConfirm: () => void;
}

function QuestionDialog({ question, ...dialog }: QuestionDialogProps) {
  const { title, text } = QUESTIONS[question];
  return (
    <ConfirmDialog title={title} danger={question === 'delete'} {...dialog}>
      <Typography color="textSecondary">{text}</Typography>
    </ConfirmDialog>
  );
}

interface Props {
  teamId: string;
  type: MeetingType;
  /** The menu is open while it has an anchor. */
  anchorEl: HTMLElement | null;
  onClose: () => void;
}

/** The menu of a row, and a sign that what was chosen is under way. */
export function MeetingTypeRowMenu({ teamId, type, anchorEl, onClose }: Props) {
  const { actions, askToDelete, isPending, dialog } = useTypeActions(teamId, type);
  const choose = (run: () => void) => () => {
    onClose();
    run();
  };
  return (
    <>
      {isPending && <CircularProgress size={16} aria-label="Saving" />}
      <Menu
        open={anchorEl !== null}
        anchorEl={anchorEl}
        onClose={onClose}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{ paper: { sx: { width: 300 } } }}
      >
        {actions.map(({ label, icon, isAllowed, run }) => (
          <ReadOnlyTooltip key={label} readOnly={!isAllowed} placement="left">
            <MenuItem disabled={!isAllowed} onClick={choose(run)} sx={{ fontWeight: 700 }}>
              <ListItemIcon>
                <AppIcon icon={icon} />
              </ListItemIcon>
              {label}
            </MenuItem>
          </ReadOnlyTooltip>
        ))}
        {askToDelete && [
          <Divider key="above-delete" component="li" />,
          <MenuItem key="delete" onClick={choose(askToDelete)} sx={{ fontWeight: 700, color: 'error.main' }}>
            <ListItemIcon sx={{ color: 'inherit' }}>
              <AppIcon icon="mdi:delete-outline" />
            </ListItemIcon>
            Delete Meeting Type
          </MenuItem>,
        ]}
      </Menu>
      {dialog}
    </>
  );
}
