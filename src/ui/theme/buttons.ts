import type { CSSObject, Theme } from '@mui/material/styles';
import type { Shades } from './colors.ts';
import type { Controls } from './names.ts';
import { pxToRem } from './text.ts';

const SIZES = {
  small: { minHeight: 32, text: 14, padding: '2px 16px', icon: 20 },
  medium: { minHeight: 40, text: 14, padding: '2px 16px', icon: 20 },
  large: { minHeight: 48, text: 16, padding: '2px 24px', icon: 24 },
  xlarge: { minHeight: 56, text: 18, padding: '2px 40px', icon: 28 },
} as const;

/** Sizes of square buttons; an outlined one is a little larger because of its border. */
const SQUARES = {
  small: { 'outlined-icon': 34, 'contained-icon': 32, padding: 6 },
  medium: { 'outlined-icon': 42, 'contained-icon': 40, padding: 8 },
  large: { 'outlined-icon': 50, 'contained-icon': 48, padding: 12 },
  xlarge: { 'outlined-icon': 56, 'contained-icon': 56, padding: 12 },
} as const;

const ICON_BUTTONS = {
  small: { icon: 20, padding: 6 },
  medium: { icon: 20, padding: 8 },
  large: { icon: 24, padding: 12 },
  xlarge: { icon: 28, padding: 12 },
} as const;

const entries = <Key extends string, Value>(table: Record<Key, Value>) =>
  Object.entries(table) as [Key, Value][];

const focused = (look: CSSObject) => ({ '&.Mui-focusVisible': look });
const filled = (color: string, hover: string) => ({
  backgroundColor: color,
  color: '#fff',
  '&:hover': { backgroundColor: hover },
});
type Line = [fill: string, text: string, border: string];
const lined = ([fill, text, border]: Line, [hoverFill, hoverText, hoverBorder]: Line) => ({
  backgroundColor: fill,
  color: text,
  border: `1px solid ${border}`,
  '&:hover': { backgroundColor: hoverFill, color: hoverText, borderColor: hoverBorder },
});

export function buttons({ palette, customOutlines: rings }: Theme): Controls {
  const { purpleBase: purple, orangeBase: orange, redBase: red, greyBase: grey } = palette;
  const { greenBase: green, goldBase: gold } = palette;

  /** Styles by variant and colour, with those for keyboard focus. Missing ones come from the library. */
  const contained = {
    primary: { ...filled(purple[50], purple[40]), ...focused(rings.primaryFocused) },
    secondary: { ...filled(orange[60], orange[50]), ...focused(rings.successFocused) },
    error: { ...filled(red[50], red[40]), ...focused(rings.errorFocused) },
    info: focused(rings.infoFocused),
    warning: {
      color: gold[10],
      '&:hover': { backgroundColor: gold[40] },
      ...focused(rings.warningFocused),
    },
    success: { backgroundColor: green[20], ...focused(rings.primaryFocused) },
  };
  const tinted = (shades: Shades, line: string, hoverLine: string) =>
    lined([shades[98], line, line], [shades[96], hoverLine, hoverLine]);
  const outlined = {
    primary: { ...tinted(purple, purple[50], purple[40]), ...focused(rings.primaryFocused) },
    secondary: { ...tinted(orange, orange[50], orange[40]), ...focused(rings.successFocused) },
    error: { ...tinted(red, red[50], red[40]), ...focused(rings.errorFocused) },
  };
  /** Darker shades for text in colours that are too light for it. */
  const legible = { warning: { color: gold[10] }, success: { color: green[20] } };
  const greyFocus = focused(rings.greyFocused);
  const looks = {
    contained: { ...contained, grey: { ...filled(grey[30], grey[30]), ...greyFocus } },
    'contained-icon': { ...contained, grey: { ...filled(grey[40], grey[30]), ...greyFocus } },
    outlined: {
      ...outlined,
      ...legible,
      grey: { ...lined(['#fff', grey[40], grey[80]], ['#fff', grey[40], grey[80]]), ...greyFocus },
    },
    'outlined-icon': {
      ...outlined,
      grey: { ...lined(['#fff', grey[40], grey[90]], [grey[96], grey[30], grey[90]]), ...greyFocus },
    },
    text: {
      ...legible,
      primary: focused({ backgroundColor: purple[98] }),
      secondary: { color: orange[50], ...focused({ backgroundColor: green[98] }) },
      error: { color: red[40], ...focused({ backgroundColor: red[98] }) },
      grey: { color: grey[40], '--variant-textBg': '#fff', ...greyFocus },
    },
  };

  const iconBeside = {
    variants: entries(SIZES).map(([size, { icon }]) => ({
      props: { size },
      style: { '& > *:nth-of-type(1)': { fontSize: icon } },
    })),
  };

  return {
    // Whatever can be pressed shows that it has the keyboard's focus, unless it has another sign for that.
    MuiButtonBase: { styleOverrides: { root: focused(rings.primaryFocused) } },
    MuiButton: {
      defaultProps: { disableElevation: true, disableFocusRipple: true },
      styleOverrides: {
        root: {
          borderRadius: 4,
          variants: [
            // Large text may take two lines.
            ...entries(SIZES).map(([size, { minHeight, text, padding }]) => ({
              props: { size },
              style: { minHeight, padding, fontSize: pxToRem(text) },
            })),
            // Colours without own styles: the library's colours of the wide variants.
            {
              props: { variant: 'contained-icon' as const },
              style: {
                color: 'var(--variant-containedColor)',
                backgroundColor: 'var(--variant-containedBg)',
              },
            },
            {
              props: { variant: 'outlined-icon' as const },
              style: {
                color: 'var(--variant-outlinedColor)',
                border: '1px solid var(--variant-outlinedBorder)',
                backgroundColor: 'var(--variant-outlinedBg)',
              },
            },
            ...(['outlined-icon', 'contained-icon'] as const).flatMap((variant) =>
              entries(SQUARES).map(([size, { padding, [variant]: side }]) => ({
                props: { variant, size },
                style: {
                  width: side,
                  minWidth: side,
                  height: side,
                  padding,
                  '& .MuiButton-icon': { margin: 0 },
                },
              })),
            ),
            ...entries(looks).flatMap(([variant, colors]) =>
              entries<string, CSSObject>(colors).map(([color, style]) => ({
                props: { variant, color: color as 'primary' },
                style,
              })),
            ),
          ],
          '&.Mui-disabled': { backgroundColor: grey[70], color: '#fff' },
        },
        outlined: {
          '&.Mui-disabled': {
            backgroundColor: 'transparent',
            color: grey[70],
            border: `1px solid ${grey[90]}`,
          },
        },
        text: { '&.Mui-disabled': { backgroundColor: 'transparent', color: grey[70] } },
        startIcon: iconBeside,
        endIcon: iconBeside,
      },
    },
    MuiIconButton: {
      styleOverrides: {
        root: {
          borderRadius: 4,
          variants: [
            ...entries(ICON_BUTTONS).map(([size, { icon, padding }]) => ({
              props: { size },
              style: { padding, fontSize: icon },
            })),
            ...entries({ grey, primary: purple, secondary: orange, error: red }).map(([color, shades]) => ({
              props: { color },
              style: {
                '&:hover': { backgroundColor: shades[96] },
                ...(color !== 'grey' && focused({ backgroundColor: shades[98] })),
              },
            })),
          ],
          '&.Mui-disabled': { color: grey[80] },
        },
      },
    },
    MuiToggleButtonGroup: { defaultProps: { color: 'primary' } },
    MuiToggleButton: {
      styleOverrides: {
        root: { gap: 8, color: palette.text.secondary, '&.Mui-disabled': { color: grey[70] } },
        sizeSmall: { padding: 6, borderRadius: 4 },
        sizeLarge: { padding: '10px 24px', borderRadius: 8 },
      },
    },
  };
}
