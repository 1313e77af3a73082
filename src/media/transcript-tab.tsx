import { Button, type ButtonProps, Divider, Paper, Stack, Tooltip, Typography } from '@mui/material';
import { useEffect, useRef, useState } from 'react';
import type { Meeting } from '../meetings/meeting.ts';
import type { MeetingDetails, TranscriptSegment } from '../meetings/meeting-details.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';
import { toHtml, useCopyToClipboard } from '../ui/clipboard/clipboard.ts';
import { downloadBlob } from '../ui/downloads.ts';
import { useResponsive } from '../ui/use-responsive.ts';
import { HearingProgress } from './hearing-progress.tsx';
import { findMatches, toText } from './transcript.ts';
import { TranscriptList } from './transcript-list.tsx';
import { Searchbar } from './transcript-search.tsx';

interface Props {
  meeting: Meeting;
  speechData: TranscriptSegment[];
  hearing?: MeetingDetails['hearing'];
}

/** Whether the tab was ever opened, for which its long contents can wait. */
function useWasShown() {
  const ref = useRef<HTMLDivElement>(null);
  const [wasShown, setWasShown] = useState(false);
  useEffect(() => {
    if (wasShown || !ref.current) return;
    const observer = new ResizeObserver(([entry]) => entry?.contentRect.height && setWasShown(true));
    observer.observe(ref.current);
    return () => observer.disconnect();
  }, [wasShown]);
  return { ref, wasShown };
}

/** Transcript that follows and steers the player of the surrounding `MediaProvider`. */
export function TranscriptTab({ meeting, speechData, hearing }: Props) {
  const { ref, wasShown } = useWasShown();
  const [searchTerm, setSearchTerm] = useState('');
  const [match, setMatch] = useState<number>();
  const isAnythingSaid = speechData.some(({ isNotice }) => !isNotice);

  const search = (term: string) => {
    setSearchTerm(term);
    setMatch((before) => findMatches(speechData, term)[0] ?? before);
  };
  const step = (by: 1 | -1) => {
    const matches = findMatches(speechData, searchTerm);
    setMatch((before = -1) => matches[matches.indexOf(before) + by] ?? before);
  };

  return (
    <Paper ref={ref} sx={{ p: 2 }}>
      <Stack direction="row" spacing={1} sx={{ alignItems: 'center', mb: 2 }}>
        <Typography variant="h3" component="h2" sx={{ flexGrow: 1 }}>
          Transcript
        </Typography>
        <TranscriptActions meeting={meeting} speechData={speechData} />
      </Stack>
      {isAnythingSaid ? (
        <Stack spacing={2}>
          <HearingProgress hearing={hearing} />
          <Searchbar
            placeholder="Search in transcript"
            searchTerm={searchTerm}
            onSearch={search}
            onPrevious={() => step(-1)}
            onNext={() => step(1)}
          />
          {wasShown && <TranscriptList segments={speechData} searchTerm={searchTerm} match={match} />}
        </Stack>
      ) : (
        <>
          <Divider />
          <Typography role="status" sx={{ py: 4, textAlign: 'center', color: 'text.secondary' }}>
            {speechData[0]?.text ?? 'No transcript data available.'}
          </Typography>
        </>
      )}
    </Paper>
  );
}

function TranscriptActions({ meeting, speechData }: Omit<Props, 'hearing'>) {
  const { showAlert } = useAlertContext();
  const [, , copyText] = useCopyToClipboard();

  const copyTranscript = async () => {
    const plainText = toText(meeting, speechData);
    const copied = await copyText({ plainText, html: toHtml(plainText) });
    if (copied) showAlert('Transcript copied to clipboard', 'success');
    else showAlert('Failed to copy transcript to clipboard', 'error');
  };
  const download = () => {
    try {
      const file = new Blob([toText(meeting, speechData)], { type: 'text/plain' });
      downloadBlob(file, `${meeting.description} - Transcript.txt`);
      showAlert('Transcript downloaded successfully', 'success');
    } catch (error) {
      console.error(error);
      showAlert('Failed to download transcript', 'error');
    }
  };

  return (
    <>
      <ActionButton
        label="Copy"
        icon="material-symbols:copy-all-outline"
        variant="outlined"
        color="grey"
        onClick={copyTranscript}
      />
      <Tooltip title="Download the full transcript as a text file">
        <ActionButton
          label="Download"
          icon="material-symbols:download"
          variant="contained"
          color="primary"
          onClick={download}
        />
      </Tooltip>
    </>
  );
}

/** Button that shows only its icon on a phone. */
function ActionButton({ label, icon, ...props }: ButtonProps & { label: string; icon: IconName }) {
  const isWide = useResponsive('up', 'sm');
  return (
    <Button
      {...props}
      size="small"
      aria-label={label}
      startIcon={isWide && <AppIcon icon={icon} fontSize="small" />}
    >
      {isWide ? label : <AppIcon icon={icon} fontSize="small" />}
    </Button>
  );
}
