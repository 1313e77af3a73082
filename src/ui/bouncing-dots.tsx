import { Box } from '@mui/material';

const DOTS = [0, 1, 2];

interface Props {
  /** Pixels. */
  size?: number;
  color?: string;
  /** Seconds that each dot takes, and that it begins after the one before. */
  cycle?: number;
  step?: number;
}

/** Three small dots that grow and fade in turn while something is being looked for. */
export const BouncingDots = ({ size = 4, color = 'greyBase.60', cycle = 1.4, step = 0.16 }: Props) => (
  <Box
    role="status"
    aria-label="Loading"
    sx={{
      display: 'inline-flex',
      flexShrink: 0,
      gap: 0.5,
      '@keyframes bounce': {
        '0%, 80%, 100%': { transform: 'scale(0)', opacity: 0.4 },
        '40%': { transform: 'scale(1)', opacity: 1 },
      },
    }}
  >
    {DOTS.map((dot) => (
      <Box
        key={dot}
        sx={{
          width: size,
          height: size,
          borderRadius: '50%',
          bgcolor: color,
          animation: `bounce ${cycle}s infinite both`,
          animationDelay: `${dot * step}s`,
        }}
      />
    ))}
  </Box>
);
