import { alpha, createTheme, type Shadows } from '@mui/material/styles';
import { GREY_BASE, palette } from './colors.ts';

/** The library's elevation shadows in another colour than black. */
export const createShadow = (color: string) =>
  createTheme().shadows.map((shadow) =>
    shadow.replace(/rgba\(0,\s*0,\s*0,\s*([\d.]+)\)/g, (_, opacity) => alpha(color, Number(opacity))),
  ) as Shadows;

export function createCustomShadow(color: string) {
  const soft = alpha(color, 0.24);
  const raised = (opacity: number) => alpha(GREY_BASE[60], opacity);
  const glow = (role: 'primary' | 'secondary' | 'info' | 'success' | 'warning' | 'error') =>
    `0 8px 16px 0 ${alpha(palette[role].main, 0.24)}`;
  return {
    z1: `0 1px 2px 0 ${soft}`,
    z8: `0 8px 16px 0 ${soft}`,
    z12: `0 0 2px 0 ${soft}, 0 12px 24px 0 ${soft}`,
    z16: `0 0 2px 0 ${soft}, 0 16px 32px -4px ${soft}`,
    z20: `0 0 2px 0 ${soft}, 0 20px 40px -4px ${soft}`,
    z24: `0 0 4px 0 ${soft}, 0 24px 48px 0 ${soft}`,
    primary: glow('primary'),
    secondary: glow('secondary'),
    info: glow('info'),
    success: glow('success'),
    warning: glow('warning'),
    error: glow('error'),
    elevation1: `0 1px 3px 1px ${raised(0.15)}, 0 1px 2px 0 ${raised(0.3)}`,
    elevation2: `0 2px 6px 2px ${raised(0.15)}, 0 1px 2px 0 ${raised(0.3)}`,
    elevation3: `0 1px 3px 0 ${raised(0.3)}, 0 4px 8px 3px ${raised(0.15)}`,
    elevation4: `0 2px 3px 0 ${raised(0.3)}, 0 6px 10px 4px ${raised(0.15)}`,
    elevation5: `0 24px 32px -8px ${raised(0.24)}`,
  };
}
