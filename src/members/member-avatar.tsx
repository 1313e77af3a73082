import { Avatar } from '@mui/material';
import { getAvatarColors, getInitials } from '../ui/initials.ts';

interface Props {
  name: string;
  /** Text from which the colours are derived; by default the name. */
  colorKey?: string;
  size?: number;
}

export function MemberAvatar({ name, colorKey = name, size = 40 }: Props) {
  const { bgColor, color, borderColor } = getAvatarColors(colorKey);
  return (
    <Avatar
      aria-hidden
      // Inline style, since a style sheet per avatar is slow in long lists.
      style={{
        width: size,
        height: size,
        fontSize: size * 0.4,
        fontWeight: 600,
        color,
        backgroundColor: bgColor,
        border: `1px solid ${borderColor}`,
      }}
    >
      {getInitials(name)}
    </Avatar>
  );
}
