import { createTheme, type ThemeOptions } from '@mui/material/styles';
import { GREY, palette } from './theme/colors.ts';
import { ComponentsOverrides } from './theme/controls.ts';
import { createCustomShadow, createShadow } from './theme/shadows.ts';
import { pxToRem } from './theme/text.ts';

export { pxToRem };

const FONT_PRIMARY = 'InstrumentSans, Arial';
const FONT_SECONDARY = 'SourceSerif4, Arial';
const letterSpacing = pxToRem(0.5);

const heading = (size: number, lineHeight: number, spaced = true) => ({
  fontFamily: FONT_SECONDARY,
  fontWeight: 700,
  fontSize: pxToRem(size),
  lineHeight,
  ...(spaced && { letterSpacing }),
});
const text = (size: number, lineHeightPx: number) => ({
  fontWeight: 400,
  fontSize: pxToRem(size),
  lineHeight: lineHeightPx / size,
  letterSpacing,
});

const outline = (color: string) => ({ outline: `1.5px solid ${color}`, outlineOffset: '1.5px' });
/** Outlines for the keyboard focus. */
export const customOutlines = {
  primaryFocused: outline(palette.purpleBase[40]),
  successFocused: outline(palette.orangeBase[50]),
  errorFocused: outline(palette.redBase[40]),
  warningFocused: outline(palette.goldBase[40]),
  infoFocused: outline(palette.blueBase[40]),
  greyFocused: outline(palette.grey.light),
};

/** Colour of shadows. */
const LIGHT_MODE = GREY.light;

const themeOptions: ThemeOptions = {
  breakpoints: { values: { xs: 0, sm: 600, md: 900, lg: 1200, xl: 1536 } },
  palette,
  shape: { borderRadius: 8 },
  motion: { reducedMotion: 'system' },
  typography: {
    fontFamily: FONT_PRIMARY,
    fontWeightRegular: 400,
    fontWeightBold: 700,
    h1: heading(30, 40 / 30, false),
    h2: heading(24, 30 / 24, false),
    h3: heading(20, 24 / 20, false),
    h4: heading(16, 24 / 20),
    h5: heading(14, 24 / 20),
    h6: heading(12, 24 / 20),
    body1: text(16, 22),
    body2: text(14, 20),
    subtitle1: text(12, 16),
    subtitle2: text(10, 14),
    button: { fontWeight: 600, letterSpacing, textTransform: 'capitalize' },
  },
  shadows: createShadow(LIGHT_MODE),
  customShadows: createCustomShadow(LIGHT_MODE),
  customOutlines,
};

export const theme = createTheme(themeOptions);
theme.components = ComponentsOverrides(theme);
