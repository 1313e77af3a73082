/*
 * Form in which a member enters a phone number and calls it from one of their own numbers. The
 * input, the keys on the screen and the backspace button change the same text, from which the
 * number to dial is worked out with the country on each render. Submitting checks that number and
 * hands it to startCall, and the pad closes only once the call has come about.
 * PhoneNumberSelectorMenu just reports a choice, while DialPad settles which number is in force.
 */
import { Box, Button, CircularProgress, Fab, Menu, MenuItem, Stack } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { type FormEvent, useState } from 'react';
import { useAccountContext } from '../core/account.tsx';
import type { CallerIdNumber } from '../telephony/caller-ids.ts';
import { useCalls } from '../telephony/calls.ts';
import { DialKeys } from '../telephony/dial-keys.tsx';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { CloseButton } from '../ui/close-button.tsx';
import { PhoneNumberInput } from '../ui/form/phone-number-input.tsx';
import { getNumberToDial, groupDigits } from '../ui/form/typed-phone-number.ts';
import { RestingTooltip } from '../ui/icon-button-tooltip.tsx';
import { PhoneNumber } from '../ui/phone-number.tsx';
import { SteadyIconButton } from '../ui/steady-button.tsx';
import { useNeededPage } from '../ui/typed-text/page-guard.ts';
import { isOnCall, ON_CALL, useStartCall } from './use-start-call.ts';

interface Props {
  teamId: string;
  /** Numbers from which the member can call, at least one. */
  phoneNumbers: CallerIdNumber[];
  onClose: () => void;
}

export function DialPad({ teamId, phoneNumbers, onClose }: Props) {
  const { account } = useAccountContext();
  // The account's region is only the starting value. A later change of the account doesn't replace
  // a country chosen here.
  const [country, setCountry] = useState(account?.prefs.defaultRegion?.code ?? 'US');
  const [text, setText] = useState('');
  const [chosen, setChosen] = useState<CallerIdNumber>();
  // The chosen number may be gone: it can be taken back while the pad is open.
  const callerId = phoneNumbers.find(({ $id }) => $id === chosen?.$id) ?? phoneNumbers[0];
  // Covers the time from submitting until startCall answers, in which there may be no ongoing call
  // yet for isCalling to see.
  const [isStarting, setIsStarting] = useState(false);
  const isCalling = useCalls(isOnCall);
  const startCall = useStartCall(teamId);
  const { showAlert } = useAlertContext();
  // Without a keyboard, a focused input would open one on the screen, over the pad's keys.
  const hasKeyboard = useMediaQuery('(hover: hover)', { noSsr: true });
  // Follows the text as well as the country, so choosing another country can change the number
  // without a key being pressed.
  const number = getNumberToDial(text, country);
  useNeededPage(text !== '');

  const submit = async (event: FormEvent) => {
    // Without this the browser would send the form itself and load the page anew.
    event.preventDefault();
    // Repeats the button's conditions, so that the rule holds however the form is submitted.
    // callerId is undefined when the list of numbers has become empty.
    if (!callerId || isStarting || isCalling) return;
    // The button is enabled by any text, so a number that is too short or malformed is caught here
    // and stays in the input to be corrected.
    if (!number) return showAlert('Please enter a valid phone number', 'error');
    setIsStarting(true);
    const isStarted = await startCall(callerId, number);
    setIsStarting(false);
    // After a failure the pad stays open with its text, ready for another try; startCall has
    // already told the member why.
    if (isStarted) onClose();
  };
  // The keys and the backspace button build on the latest text, not on the one of this render, so
  // that quick presses don't overwrite each other. Backspace also removes the space that grouping
  // leaves at the end: "617 5" is cut to "617 " and then to "617", so the next press removes a
  // digit and not a space.
  return (
    <form onSubmit={submit}>
      <Stack sx={{ gap: 1 }}>
        <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between' }}>
          <PhoneNumberSelectorMenu phoneNumbers={phoneNumbers} chosen={callerId} onChoose={setChosen} />
          <CloseButton size="small" aria-label="Close dialer" onClick={onClose} />
        </Stack>
        <PhoneNumberInput
          autoFocus={hasKeyboard}
          placeholder="Enter number"
          text={text}
          country={country}
          onChange={(typed, chosenCountry) => {
            // Text and country arrive together, and both must be stored, since the number is
            // worked out from the pair.
            setText(typed);
            setCountry(chosenCountry);
          }}
        />
        <DialKeys onPress={(digit) => setText((before) => groupDigits(before + digit, country))} />
        <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', placeItems: 'center' }}>
          <Box sx={{ gridColumn: 2 }}>
            <RestingTooltip title={isCalling ? ON_CALL : ''}>
              <Fab
                type="submit"
                color="success"
                size="medium"
                aria-label="Start call"
                disabled={text === '' || isStarting || isCalling}
              >
                {isStarting ? (
                  <CircularProgress size={20} color="inherit" aria-label="Loading" />
                ) : (
                  <AppIcon icon="ic:outline-phone" />
                )}
              </Fab>
            </RestingTooltip>
          </Box>
          <SteadyIconButton
            aria-label="Remove last digit"
            disabled={text === ''}
            onClick={() => setText((before) => before.slice(0, -1).trimEnd())}
          >
            <AppIcon icon="mdi:backspace-outline" />
          </SteadyIconButton>
        </Box>
      </Stack>
    </form>
  );
}

interface SelectorProps {
  phoneNumbers: CallerIdNumber[];
  chosen?: CallerIdNumber;
  onChoose: (phoneNumber: CallerIdNumber) => void;
}

/** Menu of the numbers that the called person may see. */
function PhoneNumberSelectorMenu({ phoneNumbers, chosen, onChoose }: SelectorProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  // An item is marked by identity, not by id. This works because DialPad takes the chosen number
  // out of the same list that it passes here; an equal copy would leave the menu without a mark.
  return (
    <>
      <Button
        size="small"
        color="grey"
        aria-label="Select outbound number"
        aria-haspopup="menu"
        startIcon={<AppIcon icon="mdi:card-account-phone-outline" />}
        endIcon={<AppIcon icon="mdi:chevron-down" />}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
      >
        {chosen ? <PhoneNumber value={chosen.value} /> : 'Select Number'}
      </Button>
      <Menu
        anchorEl={anchor}
        open={anchor !== null}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'top', horizontal: 'left' }}
        transformOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        slotProps={{ list: { 'aria-label': 'Outbound number options' }, paper: { sx: { maxHeight: 300 } } }}
      >
        {phoneNumbers.map((phoneNumber) => (
          <MenuItem
            key={phoneNumber.$id}
            selected={phoneNumber === chosen}
            onClick={() => {
              onChoose(phoneNumber);
              setAnchor(null);
            }}
          >
            <PhoneNumber value={phoneNumber.value} />
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
