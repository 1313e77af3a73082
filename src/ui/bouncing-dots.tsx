import { Box } from '@mui/material';

const DOTS = [0, 1, 2];

interface Props {
  /** Pixels. */
  size?: number;
  color?: string;
  /** Seconds of one dot's movement; `step` is the delay from one dot to the next. */
  cycle?: number;
  step?: number;
}

/** Three small moving dots, shown while something is being searched. */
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
