import { getContrastRatio, type Theme } from '@mui/material/styles';
import type { Controls } from './names.ts';
import { pxToRem } from './text.ts';

const AVATARS = {
  'circular-xsmall': { side: 24, text: 12 },
  'circular-small': { side: 32, text: 14 },
  'circular-medium': { side: 40, text: 16 },
  'circular-large': { side: 48, text: 20 },
  'circular-xlarge': { side: 56, text: 24 },
  'circular-2xlarge': { side: 64, text: 24 },
} as const;

const CHIPS = {
  small: { height: 24, text: 12, line: 14, padding: '4px 8px' },
  medium: { height: 32, text: 14, line: 16, padding: '8px 12px' },
  large: { height: 40, text: 16, line: 18, padding: '12px 16px' },
} as const;

/** Colour family of each chip colour; "secondary" and "brand" have each other's. */
const CHIP_FAMILIES = {
  primary: 'purpleBase',
  secondary: 'limeBase',
  brand: 'orangeBase',
  error: 'redBase',
  success: 'greenBase',
  warning: 'goldBase',
  info: 'blueBase',
  cyan: 'cyanBase',
  magenta: 'magentaBase',
  pink: 'pinkBase',
} as const;
/** Lowest allowed contrast between text and background. */
const LEAST_CONTRAST = 3;

const CHIP_COLORS = Object.keys(CHIP_FAMILIES) as (keyof typeof CHIP_FAMILIES)[];

/** Styles of avatars, chips, alerts, tooltips, links and plain text. */
export function labels({ palette }: Theme): Controls {
  const grey = palette.greyBase;
  const chipLooks = CHIP_COLORS.flatMap((color) => {
    const role = palette[color];
    const family = palette[CHIP_FAMILIES[color]];
    /** The colour's first shade with enough contrast to the other colour. */
    const shadeFor = (other: string) =>
      [role.main, role.dark, family[10]].find((shade) => getContrastRatio(shade, other) >= LEAST_CONTRAST);
    const atRest = { backgroundColor: family[96], color: shadeFor(family[96]) };
    return [
      {
        props: { variant: 'filled' as const, color },
        style: {
          ...atRest,
          '&:hover, &.Mui-focusVisible': {
            backgroundColor: color === 'primary' ? palette.primary.lightest : role.light,
          },
        },
      },
      {
        props: { variant: 'outlined' as const, color },
        style: { ...atRest, border: `1px solid ${role.main}` },
      },
      {
        props: { variant: 'contained' as const, color },
        style: { backgroundColor: shadeFor('#fff'), color: '#fff' },
      },
    ];
  });

  return {
    MuiAvatar: {
      styleOverrides: {
        root: {
          variants: Object.entries(AVATARS).map(([variant, { side, text }]) => ({
            props: { variant: variant as keyof typeof AVATARS },
            style: {
              width: side,
              height: side,
              borderRadius: '50%',
              fontSize: pxToRem(text),
              fontWeight: 600,
              color: palette.primary.dark,
              backgroundColor: palette.purpleBase[96],
            },
          })),
        },
      },
    },
    MuiChip: {
      defaultProps: { size: 'small' },
      styleOverrides: {
        root: {
          borderRadius: 100,
          color: grey[40],
          '& .MuiChip-icon': { marginLeft: 0, marginRight: 4 },
          '& .MuiChip-avatar': { width: 16, height: 16, borderRadius: 8, marginLeft: 0, marginRight: 6 },
          '& .MuiChip-deleteIcon': { margin: '0 -4px 0 4px' },
          variants: [
            ...Object.entries(CHIPS).map(([size, { height, text, line, padding }]) => ({
              props: { size: size as keyof typeof CHIPS },
              style: { height, padding, fontSize: pxToRem(text), lineHeight: line / text },
            })),
            {
              props: { size: 'large' as const },
              style: { '& .MuiChip-avatar': { width: 24, height: 24 } },
            },
            {
              props: { variant: 'filled' as const, color: 'default' as const },
              style: { backgroundColor: palette.elevation[4] },
            },
            {
              props: { variant: 'outlined' as const, color: 'default' as const },
              style: { backgroundColor: palette.elevation[4], border: `1px solid ${grey[80]}` },
            },
            {
              props: { variant: 'contained' as const, color: 'default' as const },
              style: { backgroundColor: grey[40], color: '#fff' },
            },
            ...chipLooks,
          ],
        },
        label: { padding: 0, fontWeight: 600, fontStyle: 'normal' },
      },
    },
    MuiAlert: {
      defaultProps: { icon: false },
      styleOverrides: {
        root: {
          minWidth: 270,
          maxWidth: 540,
          gap: 8,
          padding: '8px 12px',
          borderRadius: 4,
          variants: (['success', 'info', 'warning', 'error'] as const).map((severity) => ({
            props: { variant: 'standard' as const, severity },
            style: { backgroundColor: palette[severity].light },
          })),
        },
        message: {
          flexGrow: 1,
          display: 'flex',
          alignItems: 'center',
          gap: 8,
          fontSize: pxToRem(16),
          color: palette.text.tertiary,
        },
        action: { margin: 0, padding: '8px 0' },
      },
    },
    MuiTooltip: {
      // Presses go to the element under the tooltip.
      defaultProps: { arrow: true, disableInteractive: true },
      styleOverrides: {
        tooltip: {
          padding: 12,
          borderRadius: 4,
          fontSize: pxToRem(12),
          textAlign: 'center',
          backgroundColor: palette.elevationDark[1],
        },
        arrow: { color: palette.elevationDark[1] },
      },
    },
    MuiLink: { defaultProps: { underline: 'none' }, styleOverrides: { root: { cursor: 'pointer' } } },
    MuiTypography: {
      // By default the library makes these headings, but they are small print.
      defaultProps: { variant: 'body2', variantMapping: { subtitle1: 'p', subtitle2: 'p' } },
      styleOverrides: { gutterBottom: { marginBottom: 8 } },
    },
  };
}
