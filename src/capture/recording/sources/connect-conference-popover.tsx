import { yupResolver } from '@hookform/resolvers/yup';
import { Button, MenuItem, Typography } from '@mui/material';
import { useId, useState } from 'react';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import type { CallerIdNumber } from '../../../telephony/caller-ids.ts';
import { FormProvider } from '../../../ui/form/form-provider.tsx';
import { RHFSelect } from '../../../ui/form/rhf-select.tsx';
import { PhoneNumber } from '../../../ui/phone-number.tsx';
import { PopoverForm, SourcePopover } from './source-popover.tsx';

const schema = object({ phoneNumber: string().defined().required('Phone number is required') });

interface Props {
  /** Verified numbers of the member, at least one. */
  phoneNumbers: CallerIdNumber[];
  /** Receives the id of the number that the service calls. */
  onConnect: (phoneNumberId: string) => void;
}

export function ConnectConferencePopover({ phoneNumbers, onConnect }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const defaultValues = { phoneNumber: phoneNumbers[0]?.$id ?? '' };
  const methods = useForm({ defaultValues, resolver: yupResolver(schema) });
  const labelId = useId();
  const close = () => setIsOpen(false);
  const submit = ({ phoneNumber }: { phoneNumber: string }) => {
    close();
    onConnect(phoneNumber);
  };
  return (
    <SourcePopover
      icon="mdi:cellphone-link"
      label="Connect Conference Call"
      isCompact
      isFarRight
      open={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={close}
      heading="Connect Conference Call"
    >
      <Typography sx={{ color: 'text.secondary' }}>Select a phone number to call</Typography>
      <FormProvider methods={methods} onSubmit={submit}>
        <PopoverForm
          onCancel={close}
          submit={
            <Button type="submit" variant="contained" size="small">
              Call
            </Button>
          }
        >
          <Typography id={labelId} sx={{ fontWeight: 600, mb: 0.5 }}>
            Phone Number
          </Typography>
          <RHFSelect name="phoneNumber" labelId={labelId}>
            {phoneNumbers.map(({ $id, value, extension }) => (
              <MenuItem key={$id} value={$id}>
                <span>
                  <PhoneNumber value={value} />
                  {extension && `, ${extension}`}
                </span>
              </MenuItem>
            ))}
          </RHFSelect>
        </PopoverForm>
      </FormProvider>
    </SourcePopover>
  );
}
