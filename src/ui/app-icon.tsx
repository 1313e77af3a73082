import { Icon, type IconProps } from '@iconify/react/offline';
import type { SxProps, Theme } from '@mui/material/styles';
import { styled } from '@mui/material/styles';
import type { Ref } from 'react';

const FONT_SIZES = { xxsmall: 12, xsmall: 14, small: 16, medium: 20, large: 24, xlarge: 28 };

export type IconName = `${string}:${string}`;

type AppIconProps = Omit<IconProps, 'icon' | 'fontSize' | 'ref'> & {
  /** Icon set and name, as in "mdi:close"; must be one literal, since the build collects the icons. */
  icon: IconName;
  fontSize?: keyof typeof FONT_SIZES;
  sx?: SxProps<Theme>;
  ref?: Ref<SVGSVGElement>;
};

const StyledIcon = styled(Icon)({});

/** Icon. Screen readers skip it unless it has an `aria-label`. */
export function AppIcon({ fontSize = 'medium', sx, ...icon }: AppIconProps) {
  const size = { fontSize: FONT_SIZES[fontSize], flexShrink: 0 };
  const isHidden = !icon['aria-label'];
  // Without `sx` no style sheet is made, which matters in lists with hundreds of icons.
  if (!sx) return <Icon aria-hidden={isHidden} {...icon} style={{ ...size, ...icon.style }} />;
  return <StyledIcon aria-hidden={isHidden} {...icon} sx={[size, ...(Array.isArray(sx) ? sx : [sx])]} />;
}
