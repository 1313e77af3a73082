import type { Theme } from '@mui/material/styles';
import { matchScreen } from '../match-screen.ts';
import { buttons } from './buttons.ts';
import { inputs } from './inputs.ts';
import { labels } from './labels.ts';
import type { Controls } from './names.ts';
import { surfaces } from './surfaces.ts';
import { tables } from './tables.ts';

/** Defaults and styles of the library's controls, made from the finished theme. */
export const ComponentsOverrides = (theme: Theme): Controls => ({
  ...buttons(theme),
  ...inputs(theme),
  ...labels(theme),
  ...surfaces(theme),
  ...tables(theme),
  MuiUseMediaQuery: { defaultProps: { matchMedia: matchScreen } },
});
