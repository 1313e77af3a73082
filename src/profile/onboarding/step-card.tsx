import { Box, Button, type ButtonProps, Card, Skeleton, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { LogoMark } from '../../core/logo.tsx';
import { stopSecondPress } from '../../ui/second-press.ts';

/**
 * A low window, such as a phone's on its side. The whole page scrolls there, since the buttons leave no room
 * beside them.
 */
export const LOW_WINDOW = '@media (max-height: 480px)';

/** Callbacks that end a step. */
export interface StepProps {
  completeStep: () => void;
  skipStep: () => void;
}

interface Props {
  title: string;
  description?: ReactNode;
  children?: ReactNode;
  /** Buttons, which stay in view while the rest scrolls. */
  actions?: ReactNode;
}

/** Frame of every step. On a phone it fills the screen. */
export function StepCard({ title, description, children, actions }: Props) {
  return (
    <StepFrame>
      <Box
        sx={{
          flex: '1 1 auto',
          minHeight: 0,
          overflowY: 'auto',
          // Room for an invalid field's message when the field scrolls into view.
          scrollPaddingBottom: 48,
          px: { xs: 2, sm: 4 },
          pt: { xs: 2, sm: 4 },
          pb: 1,
        }}
      >
        <LogoMark size={40} />
        <Typography variant="h2" component="h1" sx={{ mt: 2, mb: 1 }}>
          {title}
        </Typography>
        <Stack sx={{ gap: 1, color: 'text.secondary' }}>{description}</Stack>
        <Stack sx={{ gap: 2, pt: 3 }}>{children}</Stack>
      </Box>
      <Stack
        // The next step's buttons appear in the same place, where a double click would skip that step.
        onClickCapture={stopSecondPress}
        sx={{ gap: 1, px: { xs: 2, sm: 4 }, pt: 2, pb: { xs: 0, sm: 3 } }}
      >
        {actions}
      </Stack>
    </StepFrame>
  );
}

const StepFrame = ({ children }: { children: ReactNode }) => (
  <Card
    sx={{
      display: 'flex',
      flexDirection: 'column',
      width: '100%',
      maxWidth: { xs: 'none', sm: 633, md: 466, lg: 480 },
      // In a low window the content scrolls and the buttons stay.
      minHeight: { sm: 'min(400px, 60dvh)' },
      flex: { xs: '1 1 0', sm: '0 1 auto' },
      [LOW_WINDOW]: { flex: '1 0 auto' },
      minWidth: 0,
      border: 0,
      borderRadius: { xs: 0, sm: 2 },
      boxShadow: { xs: 'none', sm: 8 },
    }}
  >
    {children}
  </Card>
);

export const NextButton = (props: ButtonProps) => <Button variant="contained" fullWidth {...props} />;

export const SkipButton = ({ onClick }: { onClick: () => void }) => (
  <Button color="grey" onClick={onClick} sx={{ color: 'text.secondary' }}>
    Skip for Now
  </Button>
);

/** Placeholder for a step that is loading. */
export const OnboardingStepSkeleton = () => (
  <StepFrame>
    <Stack aria-busy aria-label="Loading" sx={{ gap: 2, p: 4 }}>
      <Skeleton height={36} />
      <Skeleton height={18} />
      <Skeleton variant="rounded" height={190} animation="wave" />
      <Stack direction="row" sx={{ gap: 2 }}>
        <Skeleton variant="rounded" height={40} sx={{ flex: 1 }} />
        <Skeleton variant="rounded" height={40} sx={{ flex: 1 }} />
      </Stack>
    </Stack>
  </StepFrame>
);
