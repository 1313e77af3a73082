import { Box } from '@mui/material';
import { getAvatarColors, getInitials } from '../ui/initials.ts';

/** Neutral mark for an outside system. */
export function IntegrationLogo({ name, size = 40 }: { name: string; size?: number }) {
  // Two ways into one system have the same mark.
  const system = name.replace(/ \(.*/, '');
  const { bgColor, color, borderColor } = getAvatarColors(system);
  return (
    <Box
      component="span"
      aria-hidden
      style={{
        width: size,
        height: size,
        fontSize: size * 0.38,
        color,
        backgroundColor: bgColor,
        borderColor,
      }}
      sx={{
        display: 'grid',
        placeItems: 'center',
        flex: 'none',
        border: 1,
        borderRadius: '25%',
        fontWeight: 700,
        lineHeight: 1,
      }}
    >
      {getInitials(system)}
    </Box>
  );
}
