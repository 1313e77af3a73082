/** Twelve shades of one colour, from 10 (darkest) to 100 (white). */
export type Shades = Record<10 | 20 | 30 | 40 | 50 | 60 | 70 | 80 | 90 | 96 | 98 | 100, string>;

const PURPLE: Shades = {
  10: '#470A68',
  20: '#62007A',
  30: '#8700A8',
  40: '#AB00D6',
  50: '#CD05FF',
  60: '#D835FF',
  70: '#DC59FC',
  80: '#E27EFB',
  90: '#E9A2FB',
  96: '#F1C5FB',
  98: '#F9E7FD',
  100: '#FFFFFF',
};

const LIME: Shades = {
  10: '#1A1A1A',
  20: '#256600',
  30: '#318500',
  40: '#3CA300',
  50: '#56EB00',
  60: '#7EFF33',
  70: '#9EFF66',
  80: '#C5FFA3',
  90: '#E5FFD6',
  96: '#F2FFEB',
  98: '#F9FFF5',
  100: '#FFFFFF',
};

const ORANGE: Shades = {
  10: '#4D1C00',
  20: '#702900',
  30: '#943600',
  40: '#B84300',
  50: '#DB5000',
  60: '#FF5E00',
  70: '#FC7B31',
  80: '#FF925A',
  90: '#FAB68F',
  96: '#FBD3BC',
  98: '#FDEFE7',
  100: '#FFFFFF',
};

export const GREY_BASE: Shades = {
  10: '#0E1828',
  20: '#262E3D',
  30: '#3E4551',
  40: '#555B66',
  50: '#6D727A',
  60: '#85888F',
  70: '#9D9EA3',
  80: '#B5B5B7',
  90: '#CCCBCC',
  96: '#E4E2E0',
  98: '#FCF8F5',
  100: '#FFFFFF',
};

const RED: Shades = {
  10: '#330800',
  20: '#961700',
  30: '#C22104',
  40: '#E92703',
  50: '#FF382A',
  60: '#FF765D',
  70: '#FF968F',
  80: '#FFB2AD',
  90: '#FFCFCC',
  96: '#FFDCDB',
  98: '#FFF1F0',
  100: '#FFFFFF',
};

const GREEN: Shades = {
  10: '#0A2714',
  20: '#287A44',
  30: '#2CB95C',
  40: '#3BEA76',
  50: '#40F77E',
  60: '#59F78E',
  70: '#94F7B6',
  80: '#ADF7C6',
  90: '#C6F7D6',
  96: '#D9FCE5',
  98: '#EDFCF2',
  100: '#FFFFFF',
};

const GOLD: Shades = {
  10: '#4A3A03',
  20: '#B28A00',
  30: '#DBA900',
  40: '#F6C72B',
  50: '#FED54C',
  60: '#FEDB66',
  70: '#FEE799',
  80: '#FEECB2',
  90: '#FEF2CB',
  96: '#FEF6DB',
  98: '#FFFAE8',
  100: '#FFFFFF',
};

const BLUE: Shades = {
  10: '#002450',
  20: '#0450AC',
  30: '#116DDB',
  40: '#2A88F8',
  50: '#4C9EFF',
  60: '#66ACFF',
  70: '#8FC2FF',
  80: '#A6CFFF',
  90: '#CCE3FF',
  96: '#DBECFF',
  98: '#E8F3FF',
  100: '#FFFFFF',
};

const CYAN_BASE: Shades = {
  10: '#003030',
  20: '#006666',
  30: '#008F8F',
  40: '#00D6D6',
  50: '#00E0E0',
  60: '#33FFFF',
  70: '#66FFFF',
  80: '#99FFFF',
  90: '#CCFFFF',
  96: '#EBFFFF',
  98: '#F5FFFF',
  100: '#FFFFFF',
};

const MAGENTA_BASE: Shades = {
  10: '#2F0033',
  20: '#8C0099',
  30: '#B200C2',
  40: '#CE00E0',
  50: '#EA00FF',
  60: '#EE33FF',
  70: '#F266FF',
  80: '#F699FF',
  90: '#FBCCFF',
  96: '#FDEBFF',
  98: '#FEF5FF',
  100: '#FFFFFF',
};

const PINK_BASE: Shades = {
  10: '#4C1D30',
  20: '#8C214B',
  30: '#BD3068',
  40: '#D52E70',
  50: '#EA397F',
  60: '#FF3585',
  70: '#FF62A0',
  80: '#FF7FB2',
  90: '#FF9EC4',
  96: '#FABBD4',
  98: '#FCE6EF',
  100: '#FFFFFF',
};

const contrastText = '#fff';

const PRIMARY = {
  lightest: PURPLE[90],
  lighter: PURPLE[80],
  light: PURPLE[60],
  main: PURPLE[50],
  dark: PURPLE[30],
  darkest: PURPLE[10],
  contrastText,
};
// "dark" is the brighter shade here: filled buttons take it under the pointer.
const SECONDARY = { light: ORANGE[90], main: ORANGE[40], dark: ORANGE[50], contrastText };
const BRAND = { light: LIME[90], main: LIME[50], dark: LIME[30], contrastText };
const ERROR = { lighter: RED[40], light: RED[90], main: RED[50], dark: RED[30], contrastText };
const SUCCESS = { light: GREEN[90], main: GREEN[30], dark: GREEN[20], contrastText };
const WARNING = { light: GOLD[90], main: GOLD[30], dark: GOLD[20], contrastText };
const INFO = { light: BLUE[90], main: BLUE[40], dark: BLUE[30], contrastText };
const CYAN = { light: CYAN_BASE[90], main: CYAN_BASE[30], dark: CYAN_BASE[20], contrastText };
const MAGENTA = {
  light: MAGENTA_BASE[90],
  main: MAGENTA_BASE[30],
  dark: MAGENTA_BASE[20],
  contrastText,
};
const PINK = { light: PINK_BASE[90], main: PINK_BASE[30], dark: PINK_BASE[20], contrastText };
export const GREY = {
  lightest: GREY_BASE[90],
  lighter: GREY_BASE[60],
  light: GREY_BASE[50],
  main: GREY_BASE[40],
  dark: GREY_BASE[30],
  darker: GREY_BASE[20],
  darkest: GREY_BASE[10],
  contrastText,
};

const TEXT_LIGHT = { 1: '#0E1828', 2: '#3E4551', 3: '#6D727A' };

/** Surface tones for light screens, and their dark counterparts for tooltips. */
const ELEVATION_OVERLAY_LIGHT = {
  1: '#FFFFFF',
  2: '#FCF8F5',
  3: '#F7F2ED',
  4: '#F2ECE6',
  5: '#F0E7DF',
  6: '#EBE2DA',
  7: '#E5DCD3',
};
const ELEVATION_OVERLAY_DARK = {
  1: '#0E1828',
  2: '#161F2F',
  3: '#1A2433',
  4: '#1D2737',
  5: '#202B3D',
  6: '#283244',
  7: '#2F394D',
};

const createGradient = (top: string, bottom: string) => `linear-gradient(to bottom, ${top}, ${bottom})`;

const SUNRISE = [
  [211, 156, 242],
  [250, 154, 222],
  [255, 158, 197],
  [255, 168, 173],
  [255, 185, 154],
  [255, 204, 143],
  [255, 223, 143],
  [240, 242, 156],
];

/** Gradient from lilac over pink and peach to a pale yellow. */
const createCustomGradient = (opacity: number) =>
  `linear-gradient(to right, ${SUNRISE.map(
    (rgb, i) => `rgba(${rgb.join(', ')}, ${opacity}) ${+((i * 100) / 7).toFixed(2)}%`,
  ).join(', ')})`;

export const palette = {
  primary: PRIMARY,
  secondary: SECONDARY,
  brand: BRAND,
  error: ERROR,
  success: SUCCESS,
  warning: WARNING,
  info: INFO,
  cyan: CYAN,
  magenta: MAGENTA,
  pink: PINK,
  grey: GREY,
  purpleBase: PURPLE,
  limeBase: LIME,
  orangeBase: ORANGE,
  greyBase: GREY_BASE,
  redBase: RED,
  greenBase: GREEN,
  goldBase: GOLD,
  blueBase: BLUE,
  cyanBase: CYAN_BASE,
  magentaBase: MAGENTA_BASE,
  pinkBase: PINK_BASE,
  gradients: {
    primary: createGradient(PRIMARY.lightest, PRIMARY.main),
    info: createGradient(INFO.light, INFO.main),
    success: createGradient(SUCCESS.light, SUCCESS.main),
    warning: createGradient(WARNING.light, WARNING.main),
    error: createGradient(ERROR.light, ERROR.main),
    customGradient: createCustomGradient(0.4),
    createCustomGradient,
  },
  elevation: ELEVATION_OVERLAY_LIGHT,
  elevationDark: ELEVATION_OVERLAY_DARK,
  text: {
    primary: TEXT_LIGHT[1],
    secondary: TEXT_LIGHT[3],
    tertiary: TEXT_LIGHT[2],
    disabled: GREY_BASE[60],
  },
  divider: '#F2F0EE',
  background: { paper: '#fff', default: ELEVATION_OVERLAY_LIGHT[2] },
  action: {
    active: GREY_BASE[60],
    hover: GREY_BASE[80],
    selected: GREY_BASE[90],
    disabled: GREY_BASE[50],
    disabledBackground: GREY_BASE[80],
    focus: GREY_BASE[80],
    hoverOpacity: 0.08,
    disabledOpacity: 0.48,
  },
};
