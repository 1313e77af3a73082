import { yupResolver } from '@hookform/resolvers/yup';
import { Button, Stack, Typography } from '@mui/material';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { useAccountContext } from '../core/account.tsx';
import { usePermissions } from '../core/permissions.tsx';
import { useAlertContext } from '../ui/alerts.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFCheckbox } from '../ui/form/rhf-checkbox.tsx';
import { RHFOtpInput } from '../ui/form/rhf-otp-input.tsx';
import { PhoneNumber } from '../ui/phone-number.tsx';
import { BetaChip } from './beta-chip.tsx';
import {
  type NewCallerId,
  refreshCallerIds,
  useRegisterCallerId,
  useSubmitTelnyxVerificationCode,
  useVerifyTelnyxCallerId,
} from './caller-ids.ts';
import { NewNumberFields, OutboundNumberSchema } from './new-number-fields.tsx';

const DIALOG_WIDTH = 540;

interface FlowProps {
  /** The team that gets the number; without one nothing can be added. */
  teamId?: string;
  /** With "reregister" Telnyx verifies the number, with "add" Twilio. */
  mode: 'add' | 'reregister';
  onClose: () => void;
}

/** Dialogs that add the member's own phone number, after a call has proved that it is theirs. */
export function OutboundPhoneNumberFlow({ teamId, mode, onClose }: FlowProps) {
  const queryClient = useQueryClient();
  const { showAlert } = useAlertContext();
  const { mutate: register } = useRegisterCallerId();
  const { mutate: verify } = useVerifyTelnyxCallerId();
  const [code, setCode] = useState<string>();
  const [target, setTarget] = useState<NewCallerId>();

  const closeAndRefresh = () => {
    onClose();
    if (teamId) refreshCallerIds(queryClient, teamId);
  };
  const submit = (number: Omit<NewCallerId, 'teamId'>) => {
    if (!teamId) return showAlert('Please select a team first: the number is added to it.', 'error');
    const callerId = { ...number, teamId };
    if (mode === 'add') {
      return register(callerId, {
        onSuccess: ({ verificationCode, message }) => {
          if (verificationCode) return setCode(verificationCode);
          if (message) showAlert(message, 'info');
          closeAndRefresh();
        },
      });
    }
    return verify(callerId, {
      onSuccess: ({ alreadyRegistered }) => {
        if (!alreadyRegistered) return setTarget(callerId);
        showAlert('This number is already registered to the team', 'info');
        closeAndRefresh();
      },
    });
  };
  if (code) return <VerifyCallerIdCallDialog code={code} onClose={closeAndRefresh} />;
  if (target) return <VerifyCallerIdCodeDialog target={target} onClose={onClose} />;
  return <AddCallerIdDialog mode={mode} onClose={onClose} onSubmit={submit} />;
}

interface AddProps extends Pick<FlowProps, 'mode' | 'onClose'> {
  onSubmit: (callerId: Omit<NewCallerId, 'teamId'>) => unknown;
}

function AddCallerIdDialog({ mode, onClose, onSubmit }: AddProps) {
  const { isOwner } = usePermissions();
  const { account } = useAccountContext();
  const methods = useForm({
    defaultValues: { phoneNumber: '', extension: '', teamScope: false },
    resolver: yupResolver(OutboundNumberSchema),
  });
  const isTelnyx = mode === 'reregister';
  return (
    <DialogFrame
      title={
        isTelnyx ? (
          <>
            Add new Caller ID with Telnyx <BetaChip />
          </>
        ) : (
          'Add New Caller ID'
        )
      }
      width={DIALOG_WIDTH}
      onClose={onClose}
      methods={methods}
      keptAs={undefined}
      submitLabel={isTelnyx ? 'Verify with Telnyx' : 'Verify'}
      onSubmit={({ teamScope, ...number }) =>
        onSubmit({ ...number, scope: isOwner && teamScope ? 'team' : 'account' })
      }
    >
      <NewNumberFields
        label="Outbound Phone Number"
        defaultCountry={account?.prefs.defaultRegion?.code ?? 'CA'}
      />
      {isOwner && <RHFCheckbox name="teamScope" label="Use this phone number across your entire team." />}
      <Typography variant="caption" component="p" sx={{ color: 'text.secondary' }}>
        If enabled, others on your team can use this number too. No extra verification needed.
      </Typography>
      <Typography sx={{ mt: 2 }}>
        You will receive a verification call on the above number. The call will read out a code that you'll
        enter on the next step.
      </Typography>
    </DialogFrame>
  );
}

const AUTO_CLOSE_SECONDS = 60;

/** Shows the code that the member enters on the phone during the verification call. */
function VerifyCallerIdCallDialog({ code, onClose }: { code: string; onClose: () => void }) {
  const [seconds, setSeconds] = useState(AUTO_CLOSE_SECONDS);
  const count = useEffectEvent(() => (seconds > 1 ? setSeconds(seconds - 1) : onClose()));
  useEffect(() => {
    const timer = setInterval(count, 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <DialogFrame title="Verification Code" width={DIALOG_WIDTH} onClose={onClose}>
      <Typography>
        Please enter the verification code below on your phone. If you have already entered the code, feel
        free to close this dialog.
      </Typography>
      <Typography variant="h1" component="p" sx={{ my: 3, textAlign: 'center', fontWeight: 600 }}>
        {code}
      </Typography>
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', gap: 2 }}>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          This dialog will automatically close in {seconds} seconds
        </Typography>
        <Button size="small" variant="contained" onClick={onClose}>
          Close
        </Button>
      </Stack>
    </DialogFrame>
  );
}

const VerificationCodeSchema = object({
  code: string()
    .defined()
    .required('Verification code is required')
    .matches(/^\d+$/, 'Code must be numeric')
    .length(5, 'Code must be 5 digits'),
});

/** Asks for the code that the verification call reads out. */
function VerifyCallerIdCodeDialog({ target, onClose }: { target: NewCallerId; onClose: () => void }) {
  const { mutate } = useSubmitTelnyxVerificationCode();
  const methods = useForm({ defaultValues: { code: '' }, resolver: yupResolver(VerificationCodeSchema) });
  return (
    <DialogFrame
      title="Enter your verification code"
      width={DIALOG_WIDTH}
      onClose={onClose}
      methods={methods}
      keptAs={undefined}
      submitLabel="Register"
      onSubmit={({ code }) => mutate({ ...target, code }, { onSuccess: onClose })}
    >
      <Typography sx={{ mb: 2 }}>
        You will receive a call on{' '}
        <strong>
          <PhoneNumber value={target.phoneNumber} />
        </strong>{' '}
        with a 5-digit code. Enter it below to complete registration
      </Typography>
      <RHFOtpInput name="code" length={5} autoFocus />
    </DialogFrame>
  );
}
