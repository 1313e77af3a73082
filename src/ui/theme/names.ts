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

// The looks that screens select by name; a name that is missing here does not compile.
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
