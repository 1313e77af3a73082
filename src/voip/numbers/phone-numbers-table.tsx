import { Autocomplete, Box, Chip, type ChipProps, Stack, TextField, Typography } from '@mui/material';
import { memo, useMemo, useState } from 'react';
import { sortMembers } from '../../members/find-members.ts';
import type { TeamMember } from '../../members/team-members.ts';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { RowMenu } from '../../ui/menus/row-menu.tsx';
import { formatPhoneNumber } from '../../ui/phone-numbers.ts';
import { type Column, DataTable } from '../../ui/tables/data-table.tsx';
import { useResponsive } from '../../ui/use-responsive.ts';
import {
  type TeamPhoneNumber,
  useAssignPhoneNumber,
  useChangePhoneNumberScope,
  useChangingNumber,
  useReleasePhoneNumber,
  useUnassignPhoneNumber,
} from './phone-numbers.ts';

interface Props {
  teamId: string;
  /** Undefined while the numbers are being read. */
  numbers: TeamPhoneNumber[] | undefined;
  teamMembers: TeamMember[];
}

/** Table of the team's numbers and the members who have them. */
export function VoIPTable({ teamId, numbers, teamMembers }: Props) {
  const [question, ask] = useState<Question>();
  const members = useMemo(() => sortMembers(teamMembers, 'nameAsc'), [teamMembers]);
  const isWide = useResponsive('up', 'sm');
  // Undefined once the number has left the list, which closes the dialog.
  const asked = question && numbers?.find(({ pnId }) => pnId === question.pnId);
  const Modal = question && { revoke: RevokeNumberModal, release: ReleaseNumberModal }[question.about];

  const assignee = (number: TeamPhoneNumber) => (
    <AssigneePicker teamId={teamId} number={number} members={members} ask={ask} />
  );
  const columns: Column<TeamPhoneNumber>[] = [
    {
      label: 'Phone Number',
      width: isWide ? 'minmax(164px, 15fr)' : 'minmax(0, 1fr)',
      cell: (number) => (
        <>
          <Stack direction="row" sx={{ justifyContent: 'space-between', alignItems: 'center', mb: 0.25 }}>
            <Box component="span" sx={{ fontWeight: 600, color: 'text.primary' }}>
              {formatPhoneNumber(number.value)}
            </Box>
            {!isWide && <NumberStatus number={number} members={members} />}
          </Stack>
          {!isWide && assignee(number)}
        </>
      ),
    },
    { label: 'Assigned To', width: 'minmax(0, 25fr)', from: 'sm', cell: assignee },
    {
      label: 'Status',
      width: '128px',
      from: 'sm',
      cell: (number) => <NumberStatus number={number} members={members} />,
    },
    {
      label: 'Actions',
      isLabelHidden: true,
      width: '56px',
      align: 'center',
      cell: (number) => <NumberMenu teamId={teamId} number={number} ask={ask} />,
    },
  ];
  return (
    <>
      <DataTable
        label="Phone Numbers"
        columns={columns}
        rows={numbers}
        getKey={({ pnId }) => pnId}
        placeholders={5}
      />
      {Modal && asked && <Modal teamId={teamId} number={asked} onClose={() => ask(undefined)} />}
    </>
  );
}

/** A change that the member must confirm first. */
interface Question {
  about: 'revoke' | 'release';
  pnId: string;
}

interface NumberProps {
  teamId: string;
  number: TeamPhoneNumber;
}

interface PickerProps extends NumberProps {
  members: readonly TeamMember[];
  ask: (question: Question) => void;
}

// Memoised, like the cells below: the table renders its rows again with every step of scrolling.
const AssigneePicker = memo(({ teamId, number, members, ask }: PickerProps) => {
  const { accountId, scope, isChanging } = useChangingNumber(number);
  const assign = useAssignPhoneNumber();
  return (
    <Autocomplete
      size="small"
      options={members}
      value={members.find((member) => member.accountId === accountId) ?? null}
      getOptionLabel={({ name, email }) => `${name} (${email})`}
      getOptionKey={(member) => member.accountId}
      getOptionDisabled={({ inactive }) => inactive}
      isOptionEqualToValue={(option, value) => option.accountId === value.accountId}
      disabled={scope === 'forwarded'}
      // Keeps the focus while the choice is being stored.
      readOnly={isChanging}
      onChange={(_, member) => {
        if (member) assign.mutate({ teamId, pnId: number.pnId, accountId: member.accountId });
        else ask({ about: 'revoke', pnId: number.pnId });
      }}
      slotProps={{ popper: { style: { minWidth: 280 } } }}
      renderOption={({ key, ...item }, { name, email, inactive }) => (
        <li key={key} {...item} style={{ overflowWrap: 'anywhere' }}>
          <span>
            <b>{name}</b> ({email}){inactive && ', suspended'}
          </span>
        </li>
      )}
      renderInput={(params) => (
        <TextField
          {...params}
          sx={{ display: 'flex', minHeight: 0 }}
          placeholder="Assign to a team member"
          slotProps={{
            ...params.slotProps,
            htmlInput: {
              ...params.slotProps.htmlInput,
              'aria-label': `Assignee of ${formatPhoneNumber(number.value)}`,
            },
          }}
        />
      )}
    />
  );
});

const statusStyles = {
  Loading: 'default',
  Forwarded: 'default',
  Assigned: 'success',
  Suspended: 'warning',
  Unassigned: 'error',
} as const satisfies Record<string, ChipProps['color']>;

/** State of a number. That of a suspended member reaches nobody. */
const NumberStatus = memo(({ number, members }: Pick<PickerProps, 'number' | 'members'>) => {
  const { accountId, scope, isAssigning } = useChangingNumber(number);
  const holder = members.find((member) => member.accountId === accountId);
  let status: keyof typeof statusStyles = accountId ? 'Assigned' : 'Unassigned';
  if (holder?.inactive) status = 'Suspended';
  if (scope === 'forwarded') status = 'Forwarded';
  if (isAssigning) status = 'Loading';
  return <Chip size="small" variant="outlined" color={statusStyles[status]} label={status} />;
});

const NumberMenu = memo(({ teamId, number, ask }: Omit<PickerProps, 'members'>) => {
  const { scope, isChanging } = useChangingNumber(number);
  const { mutate } = useChangePhoneNumberScope();
  const isForwarded = scope === 'forwarded';
  return (
    <RowMenu
      label={formatPhoneNumber(number.value)}
      isPending={isChanging}
      actions={[
        {
          label: isForwarded ? 'Switch to Account' : 'Switch to Forwarded',
          text: isForwarded
            ? 'Calls to this number will be routed to the assigned account'
            : 'Calls to this number will be forwarded',
          icon: isForwarded ? 'mdi:account-outline' : 'mdi:phone-forward-outline',
          onClick: () => mutate({ teamId, pnId: number.pnId, scope: isForwarded ? 'account' : 'forwarded' }),
        },
        {
          label: 'Permanently Release Number',
          text: 'Releasing this number, will remove it from your team.',
          icon: 'mdi:delete-outline',
          onClick: () => ask({ about: 'release', pnId: number.pnId }),
          danger: true,
        },
      ]}
    />
  );
});

const NumberName = ({ number }: Pick<NumberProps, 'number'>) => (
  <Typography sx={{ mb: 1, fontWeight: 600 }}>{formatPhoneNumber(number.value)}</Typography>
);

type QuestionProps = NumberProps & { onClose: () => void };

function RevokeNumberModal({ teamId, number, onClose }: QuestionProps) {
  const { mutate } = useUnassignPhoneNumber();
  return (
    <DialogFrame
      danger
      title="Revoke Number"
      submitLabel="Revoke Number"
      onClose={onClose}
      onSubmit={() => {
        void mutate({ teamId, pnId: number.pnId, accountId: null });
        onClose();
      }}
    >
      <NumberName number={number} />
      This will remove the team member's access to the number. The number will remain in your account and can
      be reassigned to someone else.
    </DialogFrame>
  );
}

function ReleaseNumberModal({ teamId, number, onClose }: QuestionProps) {
  const { mutate } = useReleasePhoneNumber();
  return (
    <DialogFrame
      danger
      title="Release Number"
      submitLabel="Release Number"
      onClose={onClose}
      onSubmit={() => mutate({ teamId, pnId: number.pnId }, { onSuccess: onClose })}
    >
      <NumberName number={number} />
      Releasing a number removes it from your account. You'll lose ownership of this number if you continue.
      Once released, you may not be able to get this number back.
    </DialogFrame>
  );
}
