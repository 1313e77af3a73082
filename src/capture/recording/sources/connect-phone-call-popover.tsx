import { yupResolver } from '@hookform/resolvers/yup';
import { Button, Chip, Stack, Tooltip, Typography } from '@mui/material';
import { isValidPhoneNumber } from 'libphonenumber-js/max';
import { useId, useState } from 'react';
import { useFormContext } from 'react-hook-form';
import { object, string } from 'yup';
import { knowldgeHubUrls } from '../../../core/help-center.ts';
import type { Region } from '../../../core/records.ts';
import { settings } from '../../../core/settings.ts';
import type { CallerId, CallerIdNumber } from '../../../telephony/caller-ids.ts';
import { AppIcon } from '../../../ui/app-icon.tsx';
import { ContentPanel } from '../../../ui/content-panel.tsx';
import { useBoundField } from '../../../ui/form/bound-field.ts';
import { FormProvider } from '../../../ui/form/form-provider.tsx';
import { PhoneNumberField } from '../../../ui/form/phone-number-field.tsx';
import { useStoredForm } from '../../../ui/form/stored-form.ts';
import { getNumberToDial } from '../../../ui/form/typed-phone-number.ts';
import { useLocalStorage } from '../../../ui/local-storage.ts';
import { PhoneNumber } from '../../../ui/phone-number.tsx';
import { LabelWithPaste } from './label-with-paste.tsx';
import { getNumbersToCall } from './phone-numbers-to-call.ts';
import { LearnMore, PopoverForm, SourcePopover, useOpening } from './source-popover.tsx';

const INVALID = 'The phone number you entered is invalid';

const schema = object({
  phoneNumber: string()
    .defined()
    .test('phone-number', INVALID, (number) => isValidPhoneNumber(number)),
});

interface Props {
  /** Whether it must not open by itself. */
  staysClosed: boolean;
  isCompact: boolean;
  /** Numbers to offer: the last one that was called from here, then the meeting's. */
  phoneNumbers: string[];
  /** Numbers of the linked record, which are offered too. */
  recordNumbers: string[];
  callerId?: CallerId;
  defaultRegion?: Region;
  /** Address of the video meeting. The popover doesn't open by itself then, since a bot joins such a meeting. */
  defaultBotUrl: string;
  defaultOpen: boolean;
  onConnect: (callerId: CallerIdNumber, phoneNumber: string) => void;
}

/** Form for a phone call: the number to call and the caller's own. */
export function ConnectPhoneCallPopover({
  staysClosed,
  isCompact,
  phoneNumbers,
  recordNumbers,
  callerId,
  defaultRegion,
  defaultBotUrl,
  defaultOpen,
  onConnect,
}: Props) {
  const numbers = getNumbersToCall([...phoneNumbers, ...recordNumbers], defaultRegion);
  const ownNumbers = callerId?.phoneNumbers ?? [];
  const mayOpen = ownNumbers.length > 0 && !staysClosed;
  const opensItself = mayOpen && defaultBotUrl === '' && (defaultOpen || phoneNumbers.length > 0);
  const [isOpen, setIsOpen] = useOpening(opensItself);

  // The record may be read only now.
  const { methods } = useStoredForm({
    values: { phoneNumber: numbers[0] ?? '' },
    resolver: yupResolver(schema),
  });
  const [rememberedId, rememberId] = useLocalStorage<string>('selectedCallerPhoneNumberId');
  const chosen = ownNumbers.find(({ $id }) => $id === rememberedId) ?? ownNumbers[0];

  const close = () => setIsOpen(false);
  const submit = ({ phoneNumber }: { phoneNumber: string }) => {
    close();
    // Signs between the digits don't count.
    if (chosen) onConnect(chosen, getNumberToDial(phoneNumber) ?? phoneNumber);
  };
  return (
    <SourcePopover
      icon="ic:outline-phone"
      label="Connect Phone Call"
      isCompact={isCompact}
      open={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={close}
      heading="Connect a Call"
      maxWidth={580}
    >
      <Typography sx={{ color: 'text.secondary' }}>
        Connect a phone call for transcription and note taking. Standard charges may apply.{' '}
        <LearnMore href={knowldgeHubUrls.connectPhoneCall} />
      </Typography>
      <ContentPanel color="info" sx={{ my: 2, px: 2, border: 1, borderColor: 'info.main' }}>
        <Stack direction="row" sx={{ gap: 1 }}>
          <AppIcon icon="material-symbols:info" sx={{ color: 'info.main' }} />
          <Typography variant="body2">
            You may start the call whenever your ready. Double check the phone number and allow up to 30
            seconds for the call to connect & begin ringing.
          </Typography>
        </Stack>
      </ContentPanel>
      <Typography variant="subtitle1" sx={{ color: 'text.secondary' }}>
        {!callerId && `Call recipients will see the default caller ID ${settings.defaultCallerId}`}
      </Typography>
      <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1 }}>
        {ownNumbers.map(({ $id, value }) => (
          <Chip
            key={$id}
            icon={<AppIcon icon="mdi:card-account-phone-outline" fontSize="small" />}
            label={<PhoneNumber value={value} />}
            variant={$id === chosen?.$id ? 'outlined' : 'filled'}
            aria-pressed={$id === chosen?.$id}
            onClick={() => rememberId($id)}
          />
        ))}
      </Stack>
      <FormProvider methods={methods} onSubmit={submit}>
        <PopoverForm
          onCancel={close}
          submit={
            <Tooltip title={chosen ? '' : 'You must add a caller ID to place calls'} placement="right">
              <span>
                <Button type="submit" variant="contained" size="small" disabled={!chosen}>
                  Call
                </Button>
              </span>
            </Tooltip>
          }
        >
          <NumberToCall numbers={numbers} country={defaultRegion?.code} />
        </PopoverForm>
      </FormProvider>
    </SourcePopover>
  );
}

function NumberToCall({ numbers, country }: { numbers: string[]; country?: string }) {
  const [chosenCountry, setChosenCountry] = useState(country);
  const { setValue } = useFormContext<{ phoneNumber: string }>();
  const { field, isInvalid, message } = useBoundField('phoneNumber');
  const fieldId = useId();
  const take = (number: string) => setValue('phoneNumber', number, { shouldValidate: true });
  return (
    <>
      <LabelWithPaste
        label="Phone Number"
        htmlFor={fieldId}
        onPaste={(text) => take(getNumberToDial(text, chosenCountry) ?? text.trim())}
      />
      <PhoneNumberField
        id={fieldId}
        placeholder="Enter phone number"
        defaultCountry={country}
        value={field.value}
        onChange={(number, nextCountry) => {
          field.onChange(number);
          setChosenCountry(nextCountry);
        }}
        error={isInvalid}
        helperText={message}
      />
      <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1, mt: 2 }}>
        {numbers.map((number) => (
          <Chip
            key={number}
            label={<PhoneNumber value={number} />}
            variant={number === field.value ? 'outlined' : 'filled'}
            disabled={number === field.value}
            onClick={() => take(number)}
          />
        ))}
      </Stack>
    </>
  );
}
