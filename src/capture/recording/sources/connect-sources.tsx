import { Stack } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useState } from 'react';
import { AudioDevicesSettingsDialog } from '../../../audio/audio-devices-settings-dialog.tsx';
import { useAccountContext } from '../../../core/account.tsx';
import { useLinkedRecord } from '../../../integrations/contacts.ts';
import type { Meeting } from '../../../meetings/meeting.ts';
import { type CallerIdNumber, useCallerId } from '../../../telephony/caller-ids.ts';
import { useCalls } from '../../../telephony/calls.ts';
import { callBeside } from '../../../telephony/phone-calls.ts';
import { AppIcon } from '../../../ui/app-icon.tsx';
import type { UploadedFile } from '../held-state.ts';
import type { MeetingCallState } from '../use-meeting-call.ts';
import type { Press } from '../use-single-press.ts';
import { ConnectBotCallPopover } from './connect-bot-call-popover.tsx';
import { ConnectConferencePopover } from './connect-conference-popover.tsx';
import { ConnectPhoneCallPopover } from './connect-phone-call-popover.tsx';
import { BarButton } from './source-popover.tsx';
import { UploadRecordingPopover } from './upload-recording-popover.tsx';

interface Props {
  call: MeetingCallState;
  meeting: Meeting;
  /** Address of the video meeting, or an empty text. */
  botUrl: string;
  onSendBot: (joinUrl: string) => void;
  opensByDefault: boolean;
  /** Whether the offer to go on with a recording is shown. */
  isCutOff: boolean;
  calledNumber: string;
  onCall: (phoneNumber: string) => void;
  upload?: UploadedFile;
  onRecord: (press: Press) => void;
  /** Connects a source, after a question if the member is on another call. */
  askDuringCall: (connect: () => void) => void;
}

/** Buttons for all sources, shown while none is connected. */
export function ConnectSources({
  call,
  meeting,
  botUrl,
  onSendBot,
  opensByDefault,
  isCutOff,
  calledNumber,
  onCall,
  upload,
  onRecord,
  askDuringCall,
}: Props) {
  const { account } = useAccountContext();
  const { data: callerId } = useCallerId(meeting.teamId);
  const { data: record } = useLinkedRecord(meeting.teamId, meeting.externalContactId);
  const [areSettingsOpen, setAreSettingsOpen] = useState(false);
  const isCompact = useMediaQuery('(max-width: 1061.95px)', { noSsr: true });
  const ownNumbers = callerId?.phoneNumbers.filter(({ type }) => type === 'callerId') ?? [];

  // Nothing that opens by itself covers the window of a call or an offer.
  const [isOnOtherCall] = useState(() => callBeside(meeting.$id)(useCalls.getState()) !== undefined);
  const staysClosed = isOnOtherCall || isCutOff || call.hasEnded;

  const callPhone = (from: CallerIdNumber, phoneNumber: string) => {
    onCall(phoneNumber);
    void call.handleConnectPhone(from, phoneNumber);
  };
  const sendBot = (joinUrl: string, finishOnTermination: boolean) => {
    onSendBot(joinUrl);
    call.handleConnectBot(joinUrl, finishOnTermination);
  };
  return (
    <>
      {/* An upload ends the meeting. Whoever wants to record instead cancels it first. */}
      <Stack direction="row" inert={upload !== undefined} sx={{ gap: 'inherit', opacity: upload ? 0.5 : 1 }}>
        <BarButton
          icon={<AppIcon icon="fluent:mic-link-24-regular" />}
          label="Record with Microphone"
          isCompact={isCompact}
          onClick={onRecord}
        />
        <ConnectBotCallPopover
          isCompact={isCompact}
          defaultValue={botUrl}
          defaultOpen={opensByDefault && !staysClosed}
          onConnect={(...bot) => askDuringCall(() => sendBot(...bot))}
        />
        <ConnectPhoneCallPopover
          staysClosed={staysClosed}
          isCompact={isCompact}
          phoneNumbers={[calledNumber, ...meeting.phoneNumbers].filter((number) => number !== '')}
          recordNumbers={record?.phoneNumbers ?? []}
          callerId={callerId}
          defaultRegion={account?.prefs.defaultRegion}
          defaultBotUrl={botUrl}
          defaultOpen={opensByDefault}
          onConnect={(...numbers) => askDuringCall(() => callPhone(...numbers))}
        />
        {ownNumbers.length > 0 && (
          <ConnectConferencePopover
            phoneNumbers={ownNumbers}
            onConnect={(id) => askDuringCall(() => void call.handleConnectConference(id))}
          />
        )}
      </Stack>
      <UploadRecordingPopover
        upload={upload}
        handleData={call.uploadSource}
        talking={call.talking}
        hasEnded={call.hasEnded}
      />
      <BarButton
        isCompact
        icon={<AppIcon icon="mdi:dots-vertical" />}
        label="Audio Device Settings"
        onClick={() => setAreSettingsOpen(true)}
      />
      <AudioDevicesSettingsDialog open={areSettingsOpen} onClose={() => setAreSettingsOpen(false)} />
    </>
  );
}
