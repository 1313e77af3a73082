import { Link, Skeleton, Stack, Typography } from '@mui/material';
import type { MeetingIds } from '../meetings/meeting.ts';
import { usePrompts } from './chat.ts';
import idea from './pictures/idea.svg';

export const PromptIdeasSkeleton = () => (
  <div>
    <Skeleton animation={false} width={150} />
    {[1, 2, 3].map((line) => (
      <Skeleton key={line} animation={false} />
    ))}
  </div>
);

/** Suggested questions, which start a conversation with one press. */
export function PromptIdeas({
  meeting,
  onChoose,
}: {
  meeting: MeetingIds;
  onChoose: (prompt: string) => void;
}) {
  const { data: prompts = [], isLoading } = usePrompts(meeting);
  if (isLoading) return <PromptIdeasSkeleton />;
  if (prompts.length === 0) return null;
  return (
    <Stack spacing={1}>
      <Typography variant="h5" component="h3">
        Prompt Ideas
      </Typography>
      {prompts.map((prompt) => (
        <Stack key={prompt} direction="row" spacing={1} sx={{ alignItems: 'center' }}>
          <img src={idea} alt="Prompt idea" width={32} height={32} />
          <Link
            component="button"
            type="button"
            underline="hover"
            onClick={() => onChoose(prompt)}
            sx={{
              py: 0.5,
              fontSize: 14,
              textAlign: 'left',
              color: 'text.secondary',
              '&:hover': { color: 'primary.main' },
            }}
          >
            {prompt}
          </Link>
        </Stack>
      ))}
    </Stack>
  );
}
