import Box from '@mui/material/Box';

const DOTS = [0, 0.1, 0.2];

/** Three bouncing dots. */
export function TypingIndicator() {
  return (
    <Box
      role="status"
      aria-label="Loading"
      sx={{
        display: 'inline-flex',
        gap: 0.5,
        '@keyframes bounce': { '0%, 80%, 100%': { transform: 'scale(0)' }, '40%': { transform: 'scale(1)' } },
      }}
    >
      {DOTS.map((delay) => (
        <Box
          key={delay}
          sx={{
            width: 6,
            height: 6,
            borderRadius: '50%',
            bgcolor: 'primary.main',
            animation: 'bounce 1s infinite both',
            animationDelay: `${delay}s`,
          }}
        />
      ))}
    </Box>
  );
}
