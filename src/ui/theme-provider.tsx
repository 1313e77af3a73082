import { CssBaseline } from '@mui/material';
import { ThemeProvider as MuiThemeProvider, StyledEngineProvider } from '@mui/material/styles';
import useMediaQuery from '@mui/material/useMediaQuery';
import { createContext, type ReactNode, use } from 'react';
import './theme/fonts.css';
import { theme } from './theme.ts';

const ThemeModeContext = createContext<'light' | 'dark'>('light');

/** The system's preferred colour scheme; the interface itself is always light. */
export const useThemeMode = () => use(ThemeModeContext);

function ThemeModeProvider({ children }: { children: ReactNode }) {
  const prefersDark = useMediaQuery('(prefers-color-scheme: dark)', { noSsr: true });
  return <ThemeModeContext value={prefersDark ? 'dark' : 'light'}>{children}</ThemeModeContext>;
}

export function ThemeProvider({ children }: { children: ReactNode }) {
  return (
    <StyledEngineProvider injectFirst>
      <ThemeModeProvider>
        <MuiThemeProvider theme={theme}>
          <CssBaseline />
          {children}
        </MuiThemeProvider>
      </ThemeModeProvider>
    </StyledEngineProvider>
  );
}
