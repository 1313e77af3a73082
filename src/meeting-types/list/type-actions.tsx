import { Typography } from '@mui/material';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useAccountContext } from '../../core/account.tsx';
import { formatErrorCode } from '../../core/api/error-texts.ts';
import { appRoutes } from '../../core/app-routes.ts';
import { PERMISSION_TOOLTIP, usePermissions } from '../../core/permissions.tsx';
import type { Scope } from '../../core/scope-catalogue.ts';
import { ConfirmDialog } from '../../ui/confirm-dialog.tsx';
import { type RowAction, RowMenu } from '../../ui/menus/row-menu.tsx';
import {
  useCloneMeetingType,
  useDeleteMeetingType,
  useSetDefaultMeetingType,
  useUpdateMeetingType,
} from '../meeting-type-changes.ts';
import type { MeetingType } from '../meeting-types.ts';
import { canBeDefault, getMeetingTypeScope } from '../type-rules.ts';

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

/** The menu of a meeting type. Actions that the member's role forbids are shown, with the reason. */
export function TypeActions({ teamId, type }: { teamId: string; type: MeetingType }) {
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
  const [question, setQuestion] = useState<keyof typeof QUESTIONS>();

  const accountId = account?.$id ?? '';
  const ids = { teamId, meetingTypeId: type.$id };
  const isTeamWide = type.scope === 'team';
  const editScope = getMeetingTypeScope('edit', type.createdBy, accountId);
  const deleteType = () => remove.mutate(ids);
  const makePersonal = () => convert.mutate({ ...ids, scope: 'account' });

  const allowed = (scope: Scope, action: RowAction): RowAction =>
    hasScope(scope) ? action : { ...action, refusal: PERMISSION_TOOLTIP };
  const whileDefault = type.default ? formatErrorCode('meeting_type_is_default') : undefined;
  const edit = allowed(editScope, {
    label: 'Edit',
    icon: 'mdi:pencil-outline',
    onClick: () => navigate(appRoutes.meetingType(teamId, type.$id)),
  });
  const toggleArchived = allowed(editScope, {
    label: type.disabled ? 'Unarchive' : 'Archive',
    icon: type.disabled ? 'mdi:archive-arrow-up-outline' : 'mdi:archive-outline',
    onClick: () => archive.mutate({ ...ids, disabled: !type.disabled }),
    refusal: whileDefault,
  });
  const cloneAs = (label: string, cloneScope: MeetingType['scope']): RowAction => ({
    label,
    icon: 'mdi:content-copy',
    onClick: () => clone.mutate({ ...ids, cloneScope }),
  });

  const actions = [edit];
  if (type.disabled) actions.push(toggleArchived);
  else {
    actions.push(
      allowed('meeting-types.edit', cloneAs('Clone as Personal', 'account')),
      allowed('meeting-types.edit_team', cloneAs('Clone for Team', 'team')),
      toggleArchived,
    );
    if (!isTeamWide) {
      actions.push(
        allowed('meeting-types:team-wide.edit', {
          label: 'Convert to Team Wide',
          icon: 'mdi:account-group-outline',
          onClick: () => convert.mutate({ ...ids, scope: 'team' }),
        }),
      );
    } else if (type.createdBy === accountId) {
      actions.push(
        allowed(editScope, {
          label: 'Convert Back to Personal',
          icon: 'mdi:account-outline',
          onClick: () => setQuestion('convert'),
          refusal: whileDefault,
        }),
      );
    }
    actions.push(
      allowed('meeting-types.edit_team', {
        label: type.default ? 'Remove as Default' : 'Set as Default',
        icon: type.default ? 'mdi:star' : 'mdi:star-outline',
        onClick: () => setDefault.mutate({ teamId, meetingTypeId: type.default ? undefined : type.$id }),
        refusal: canBeDefault(type) ? undefined : formatErrorCode('meeting_type_not_for_all'),
      }),
    );
  }
  if (hasScope(getMeetingTypeScope('delete', type.createdBy, accountId))) {
    actions.push({
      label: 'Delete Meeting Type',
      icon: 'mdi:delete-outline',
      // A team's type asks first, since colleagues lose it too.
      onClick: () => (isTeamWide ? setQuestion('delete') : deleteType()),
      danger: true,
      refusal: whileDefault,
    });
  }
  return (
    <>
      <RowMenu
        label={type.name}
        actions={actions}
        isPending={[clone, remove, setDefault, archive, convert].some(({ isPending }) => isPending)}
      />
      {question && (
        <ConfirmDialog
          title={QUESTIONS[question].title}
          danger={question === 'delete'}
          onClose={() => setQuestion(undefined)}
          onConfirm={question === 'delete' ? deleteType : makePersonal}
        >
          <Typography color="textSecondary">{QUESTIONS[question].text}</Typography>
        </ConfirmDialog>
      )}
    </>
  );
}
