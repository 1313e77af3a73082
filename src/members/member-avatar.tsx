import { Avatar } from '@mui/material';
import { getAvatarColors, getInitials } from '../ui/initials.ts';

interface Props {
  name: string;
  /** Decides on the colours; the name unless told. */
  colorKey?: string;
  size?: number;
}

export function MemberAvatar({ name, colorKey = name, size = 40 }: Props) {
  const { bgColor, color, borderColor } = getAvatarColors(colorKey);
  return (
    <Avatar
      aria-hidden
      // No style sheet for each of many.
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
