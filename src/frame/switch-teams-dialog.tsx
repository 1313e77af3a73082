import { ContentPanel } from '../ui/content-panel.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';

interface SwitchTeamsDialogProps {
  handleClose: () => void;
  handleTeamChange: () => void;
}

/** Dialog that asks before a switch of team takes the member away from the current page. */
export function SwitchTeamsDialog({ handleClose, handleTeamChange }: SwitchTeamsDialogProps) {
  return (
    <DialogFrame
      title="Switch Team"
      onClose={handleClose}
      submitLabel="Confirm"
      onSubmit={handleTeamChange}
      width={492}
      dividers
    >
      <ContentPanel color="warning" title="Attention!">
        Do you really want to switch the team?
      </ContentPanel>
    </DialogFrame>
  );
}
