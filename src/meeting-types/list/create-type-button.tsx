import { Button, type ButtonProps } from '@mui/material';
import { useNavigate } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { ReadOnlyTooltip, usePermissions } from '../../core/permissions.tsx';

export function CreateTypeButton({ teamId, ...button }: ButtonProps & { teamId: string }) {
  const navigate = useNavigate();
  const canEdit = usePermissions().hasScope('meeting-types.edit');
  return (
    <ReadOnlyTooltip readOnly={!canEdit}>
      <Button
        size="small"
        disabled={!canEdit}
        onClick={() => navigate(appRoutes.createMeetingType(teamId))}
        {...button}
      />
    </ReadOnlyTooltip>
  );
}
