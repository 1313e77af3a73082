import type { Theme } from '@mui/material/styles';
import type { customOutlines } from '../theme.ts';
import type { GREY, palette as ownPalette } from './colors.ts';
import type { createCustomShadow } from './shadows.ts';

type OwnPalette = typeof ownPalette;
type OwnGroups = Pick<
  OwnPalette,
  | 'brand'
  | 'cyan'
  | 'magenta'
  | 'pink'
  | `${'purple' | 'lime' | 'orange' | 'grey' | 'red' | 'green' | 'gold' | 'blue' | 'cyan' | 'magenta' | 'pink'}Base`
  | 'gradients'
  | 'elevation'
  | 'elevationDark'
>;
type NamedGreys = typeof GREY;
interface OwnTokens {
  customShadows: ReturnType<typeof createCustomShadow>;
  customOutlines: typeof customOutlines;
}
interface FurtherShades {
  lightest?: string;
  lighter?: string;
  darker?: string;
  darkest?: string;
}

// Our additions to the library's palette, variants and sizes. A name that is missing here doesn't compile.
declare module '@mui/material/styles' {
  interface Palette extends OwnGroups {}
  interface PaletteOptions extends Partial<OwnGroups> {}
  interface Color extends NamedGreys {}
  interface PaletteColor extends FurtherShades {}
  interface SimplePaletteColorOptions extends FurtherShades {}
  interface TypeText {
    tertiary: string;
  }
  interface Theme extends OwnTokens {}
  interface ThemeOptions extends Partial<OwnTokens> {}
}

declare module '@mui/material/Button' {
  interface ButtonPropsVariantOverrides {
    'outlined-icon': true;
    'contained-icon': true;
  }
  interface ButtonPropsColorOverrides {
    grey: true;
  }
  interface ButtonPropsSizeOverrides {
    xlarge: true;
  }
}
declare module '@mui/material/IconButton' {
  interface IconButtonPropsColorOverrides {
    grey: true;
  }
  interface IconButtonPropsSizeOverrides {
    xlarge: true;
  }
}
declare module '@mui/material/Avatar' {
  interface AvatarPropsVariantOverrides
    extends Record<`circular-${'xsmall' | 'small' | 'medium' | 'large' | 'xlarge' | '2xlarge'}`, true> {}
}
declare module '@mui/material/Chip' {
  interface ChipPropsColorOverrides {
    brand: true;
    cyan: true;
    magenta: true;
    pink: true;
  }
  interface ChipPropsVariantOverrides {
    contained: true;
  }
  interface ChipPropsSizeOverrides {
    large: true;
  }
}
declare module '@mui/material/Alert' {
  interface AlertPropsColorOverrides {
    dark: true;
    light: true;
  }
}

/** Default properties and styles by control. */
export type Controls = NonNullable<Theme['components']>;
