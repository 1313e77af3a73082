import { Box, CircularProgress, Paper, Stack, Typography } from '@mui/material';
import type { Meeting } from '../meetings/meeting.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { HelpSign } from '../ui/form/field-label.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { whyNoSnippets } from './refusals.ts';
import { SnippetCard } from './snippet-card.tsx';
import { useSnippets } from './snippets.ts';

interface Props {
  meeting: Meeting;
  readOnly?: boolean;
  /** Opens the dialog that cuts the recording; absent without a recording. */
  onCrop?: () => void;
}

/** The snippets of a meeting's recording. */
export function SnippetTab({ meeting, readOnly = false, onCrop }: Props) {
  const { snippets, pending } = useSnippets(meeting);
  const refusal =
    whyNoSnippets(meeting.private, readOnly) ??
    (onCrop ? undefined : 'This meeting has no recording to cut.');
  return (
    <Paper component="section" aria-label="Snippets" sx={{ p: 2 }}>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 0.5, mb: 1 }}>
        <Typography variant="h3" component="h2">
          Snippets
        </Typography>
        <HelpSign message="Snippets allow you to snip a specific section of a recording to download or share" />
        <Box sx={{ ml: 'auto' }}>
          <IconButtonTooltip
            title={refusal ?? 'Cut a snippet'}
            aria-label="create snippet"
            disabled={refusal !== undefined}
            onClick={onCrop}
          >
            <AppIcon icon="mdi:plus" />
          </IconButtonTooltip>
        </Box>
      </Stack>
      <Stack sx={{ gap: 2 }}>
        {snippets.map((snippet) => (
          <SnippetCard key={snippet.$id} {...{ meeting, snippet, readOnly }} />
        ))}
        {pending.map((id) => (
          <Box key={id} sx={{ display: 'grid', placeItems: 'center', height: 100 }}>
            <CircularProgress size={16} aria-label="Saving the snippet" />
          </Box>
        ))}
      </Stack>
    </Paper>
  );
}
