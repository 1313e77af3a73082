import { Box, Button, Divider, Paper, Skeleton, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useLayoutEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import type { Meeting } from '../meetings/meeting.ts';
import { useMeetingPostHog } from '../meetings/meeting-tracking.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { ErrorBox } from '../ui/error-box.tsx';
import { Logger } from '../ui/logger.ts';
import type { Feedback } from './chat.ts';
import { Answer, UserBubble } from './chat-message.tsx';
import { ClearChatDialog } from './clear-chat-dialog.tsx';
import { type Conversation, conversationAbout } from './conversation.ts';
import { PromptField } from './prompt-field.tsx';
import { PromptIdeas, PromptIdeasSkeleton } from './prompt-ideas.tsx';
import { TypingIndicator } from './typing-indicator.tsx';

/** Tab with a chat about one meeting. */
export function NoterraIntelligenceTab({ meeting }: { meeting: Meeting }) {
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const conversation = conversationAbout(ids);
  const isEmpty = useStore(conversation.state, ({ history }) => history.length === 0);
  const { trackIntelligenceQuerySent } = useMeetingPostHog(ids);
  const send = (text: string, usedPromptIdea: boolean) => {
    trackIntelligenceQuerySent(usedPromptIdea);
    conversation.send(text);
  };
  return (
    <Paper component="section" aria-label="Intelligence" sx={{ p: 2 }}>
      <Header onClear={conversation.clear} />
      {isEmpty ? (
        <Box sx={areaStyle}>
          <PromptIdeas meeting={ids} onChoose={(prompt) => send(prompt, true)} />
        </Box>
      ) : (
        <Messages conversation={conversation} />
      )}
      <Divider sx={{ my: 2 }} />
      <PromptField conversation={conversation} onSend={(prompt) => send(prompt, false)} />
    </Paper>
  );
}

function Header({ onClear }: { onClear: () => void }) {
  const [isClearing, setIsClearing] = useState(false);
  const isNarrow = useMediaQuery('(max-width: 399.95px)', { noSsr: true });
  const icon = <AppIcon icon="mdi:delete-sweep-outline" />;
  return (
    <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', mb: 2 }}>
      <Typography variant="h3" component="h2">
        Intelligence
      </Typography>
      <Button
        size="small"
        color="error"
        variant={isNarrow ? 'outlined-icon' : 'outlined'}
        aria-label="Clear chat"
        startIcon={!isNarrow && icon}
        onClick={() => setIsClearing(true)}
      >
        {isNarrow ? icon : 'Clear Chat'}
      </Button>
      {isClearing && <ClearChatDialog onClose={() => setIsClearing(false)} onClearChat={onClear} />}
    </Stack>
  );
}

/** Style of the scrolling area: its height never changes, and it opens and stays at its end. */
const areaStyle = {
  display: 'flex',
  flexDirection: 'column-reverse',
  height: '50vh',
  overflowY: 'auto',
  scrollbarWidth: 'none',
} as const;

function Messages({ conversation }: { conversation: Conversation }) {
  const { history, isPending, error, ratings } = useStore(conversation.state);
  const { showAlert } = useAlertContext();
  const area = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change is shown, wherever one has scrolled to
  useLayoutEffect(() => {
    area.current?.scrollTo(0, 0);
  }, [history, isPending, error]);
  const rate = (id: string, feedback: Feedback) =>
    conversation.rate(id, feedback).catch((reason) => {
      Logger.error(reason);
      showAlert(formatErrorMessage(reason), 'error');
    });
  return (
    <Box ref={area} role="log" aria-label="Conversation" sx={areaStyle}>
      <Stack spacing={3} sx={{ mb: 'auto' }}>
        {history.map((message, index) =>
          message.role === 'user' ? (
            <UserBubble key={index} text={message.text} />
          ) : (
            <Answer
              key={message.id}
              message={message}
              rating={ratings[message.id]}
              onRate={(feedback) => rate(message.id, feedback)}
            />
          ),
        )}
        {isPending && (
          <Typography component="div" sx={{ textAlign: 'center', color: 'primary.main' }}>
            <TypingIndicator /> This may take a few seconds...
          </Typography>
        )}
        {error && (
          <Box sx={{ alignSelf: 'center' }}>
            <ErrorBox privacyErrorCode={formatErrorMessage(error)} />
          </Box>
        )}
      </Stack>
    </Box>
  );
}

/** Placeholder for the tab until the meeting is there. */
export const IntelligenceSkeleton = () => (
  <Paper sx={{ p: 2 }}>
    <Stack direction="row" sx={{ justifyContent: 'space-between' }}>
      <Skeleton animation={false} width={150} height={30} />
      <Skeleton animation={false} width={150} height={30} />
    </Stack>
    <Box sx={areaStyle}>
      <PromptIdeasSkeleton />
    </Box>
    <Skeleton animation={false} height={60} />
  </Paper>
);
