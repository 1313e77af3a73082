import { Box } from '@mui/material';
import type { Theme } from '@mui/material/styles';
import useMediaQuery from '@mui/material/useMediaQuery';
import { Link } from 'react-router';
import { usePathMatch } from '../ui/use-path-match.ts';
import { appPaths } from './app-paths.ts';
import { anyOf, appRoutes } from './app-routes.ts';
import mark from './pictures/mark.svg';
import wordmark from './pictures/wordmark.svg';

/** Symbol of the product, without its name. */
export const LogoMark = ({ size = 16 }: { size?: number }) => (
  <img alt="" src={mark} width={size} height={size} />
);

/** Screens that need the room, so that the logo is the symbol alone. */
const COMPACT_PATHS = anyOf(
  appPaths.login,
  appPaths.startMeetingLink,
  appPaths.meeting,
  appPaths.meetingType,
);

const STYLE = {
  display: 'inline-block',
  flexShrink: 0,
  // Its word is dark, and the system's ground may be, too.
  '@media (forced-colors: active)': { forcedColorAdjust: 'none', bgcolor: 'common.white' },
};

/** Logo that leads to the start page. `compactOnPhones` is for rows that it shares with other things. */
export function Logo({ compactOnPhones = false }: { compactOnPhones?: boolean }) {
  const isPhone = useMediaQuery<Theme>((theme) => theme.breakpoints.down(720), { noSsr: true });
  const isCompact = usePathMatch(COMPACT_PATHS) || (compactOnPhones && isPhone);
  const picture = isCompact
    ? { src: mark, width: 38, height: 40 }
    : { src: wordmark, width: 208, height: 48 };
  return (
    <Box component={Link} to={appRoutes.dashboard} sx={STYLE}>
      <img alt="Logo" {...picture} />
    </Box>
  );
}
