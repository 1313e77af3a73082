import { Avatar, Box, ButtonBase, IconButton, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { LogoMark } from '../core/logo.tsx';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { useCopyToClipboard } from '../ui/clipboard/clipboard.ts';
import { markdownToHtml } from '../ui/markdown.ts';
import type { Feedback, ModelMessage } from './chat.ts';
import { ReadOnlyRichTextViewer } from './read-only-rich-text-viewer.tsx';

const getInitials = (fullName: string) =>
  fullName
    .split(' ')
    .map((word) => [...word][0] ?? '')
    .join('')
    .toUpperCase();

export function UserBubble({ text }: { text: string }) {
  const initials = getInitials(useAccountContext().account?.name ?? '');
  return (
    <Stack direction="row" spacing={1} sx={{ justifyContent: 'flex-end', alignItems: 'flex-end' }}>
      <Typography
        variant="body2"
        sx={{
          maxWidth: '60%',
          px: 2,
          py: 1,
          borderRadius: 2,
          bgcolor: 'greyBase.98',
          whiteSpace: 'pre-wrap',
          overflowWrap: 'anywhere',
        }}
      >
        {text}
      </Typography>
      <Avatar
        sx={{
          width: 24,
          height: 24,
          // All letters together fit into the circle.
          fontSize: Math.min(14, 20 / initials.length),
          letterSpacing: 0,
          bgcolor: 'purpleBase.98',
          color: 'purpleBase.30',
        }}
      >
        {initials}
      </Avatar>
    </Stack>
  );
}

interface AnswerProps {
  message: ModelMessage;
  rating?: Feedback;
  onRate: (feedback: Feedback) => void;
}

export function Answer({ message, rating, onRate }: AnswerProps) {
  return (
    <Box component="article" aria-label="Answer">
      {message.thoughts && message.thoughts.length > 0 && <Thoughts thoughts={message.thoughts} />}
      <Box sx={{ position: 'relative', '& > img': { position: 'absolute', left: 12, top: 12 } }}>
        <LogoMark />
        <ReadOnlyRichTextViewer content={message.text} style={{ paddingBottom: 52 }} />
        <AnswerFooter message={message} rating={rating} onRate={onRate} />
      </Box>
    </Box>
  );
}

function Thoughts({ thoughts }: { thoughts: string[] }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <Box sx={{ mb: 1, color: 'text.secondary' }}>
      <ButtonBase
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        sx={{ gap: 0.5, typography: 'caption' }}
      >
        <AppIcon icon={isOpen ? 'mdi:chevron-down' : 'mdi:chevron-right'} fontSize="xsmall" />
        Thoughts
      </ButtonBase>
      {isOpen && (
        <Stack spacing={1} sx={{ mt: 1, pl: 1, borderLeft: 2, borderColor: 'divider' }}>
          {thoughts.map((thought, index) => (
            <Typography key={index} variant="caption" sx={{ fontStyle: 'italic', whiteSpace: 'pre-line' }}>
              {thought}
            </Typography>
          ))}
        </Stack>
      )}
    </Box>
  );
}

function AnswerFooter({ message, rating, onRate }: AnswerProps) {
  const { showAlert } = useAlertContext();
  const [, copy] = useCopyToClipboard();
  const copyAnswer = async () => {
    if (await copy(markdownToHtml(message.text))) showAlert('Message Copied', 'success');
    else showAlert('Failed to copy to clipboard', 'error');
  };
  return (
    <Stack
      direction="row"
      sx={{
        position: 'absolute',
        inset: 'auto 1px 1px',
        alignItems: 'center',
        justifyContent: 'flex-end',
        height: 36,
        px: 1,
        borderRadius: '0 0 8px 8px',
        bgcolor: 'greyBase.98',
      }}
    >
      {!rating && (
        <>
          <IconButton size="small" aria-label="Good answer" onClick={() => onRate('thumbsUp')}>
            <AppIcon icon="material-symbols:sentiment-satisfied-outline" />
          </IconButton>
          <IconButton size="small" aria-label="Bad answer" onClick={() => onRate('thumbsDown')}>
            <AppIcon icon="material-symbols:sentiment-dissatisfied-outline" />
          </IconButton>
        </>
      )}
      {rating === 'thumbsUp' && (
        <AppIcon icon="twemoji:slightly-smiling-face" aria-label="Rated as good" width={30} height={30} />
      )}
      {rating === 'thumbsDown' && (
        <AppIcon icon="twemoji:frowning-face" aria-label="Rated as bad" width={30} height={30} />
      )}
      <IconButton size="small" aria-label="Copy answer" onClick={copyAnswer}>
        <AppIcon icon="material-symbols:copy-all-outline" />
      </IconButton>
    </Stack>
  );
}
