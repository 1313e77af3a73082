import { Box, Button, Typography } from '@mui/material';

/** The keys: `digit` is dialled, `letters` stand below it, `shown` replaces it on the key. */
const dialerButtons = [
  { digit: '1' },
  { digit: '2', letters: 'ABC' },
  { digit: '3', letters: 'DEF' },
  { digit: '4', letters: 'GHI' },
  { digit: '5', letters: 'JKL' },
  { digit: '6', letters: 'MNO' },
  { digit: '7', letters: 'PQRS' },
  { digit: '8', letters: 'TUV' },
  { digit: '9', letters: 'WXYZ' },
  { digit: '*', shown: '✶' },
  { digit: '0' },
  { digit: '#' },
];

/** Keypad with the twelve keys of a phone. */
export function DialKeys({ onPress }: { onPress: (digit: string) => void }) {
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', gap: 0.5 }}>
      {dialerButtons.map(({ digit, letters, shown = digit }) => (
        <Button
          key={digit}
          color="grey"
          aria-label={['Dial', digit, letters].filter(Boolean).join(' ')}
          onClick={() => onPress(digit)}
          sx={{ flexDirection: 'column', height: 56, minWidth: 0 }}
        >
          <Typography component="span" sx={{ fontWeight: 700 }}>
            {shown}
          </Typography>
          <Typography component="span" variant="subtitle2" sx={{ minHeight: 14 }}>
            {letters}
          </Typography>
        </Button>
      ))}
    </Box>
  );
}
