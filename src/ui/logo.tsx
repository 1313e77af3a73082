import Box from '@mui/material/Box';
import type { Theme } from '@mui/material/styles';
import useMediaQuery from '@mui/material/useMediaQuery';
import { Link, useLocation } from 'react-router';

const LOGOS = `${import.meta.env.BASE_URL}static/logo`;

/** Where the screen needs its room, the mark stands alone. */
const COMPACT_PATHS = [
  /\/login/,
  /\/app\/start-meeting/,
  /\/app\/teams\/[a-zA-Z0-9]+\/meetings\/[a-zA-Z0-9]+/,
  /\/app\/teams\/[a-zA-Z0-9]+\/settings\/meeting-types\/[a-zA-Z0-9]+/,
];

/** Leads to the start page. `compactOnPhones` where other things share its row. */
export function Logo({ compactOnPhones = false }: { compactOnPhones?: boolean }) {
  const { pathname } = useLocation();
  const isPhone = useMediaQuery<Theme>((theme) => theme.breakpoints.down(720), { noSsr: true });
  const isCompact = (compactOnPhones && isPhone) || COMPACT_PATHS.some((pattern) => pattern.test(pathname));
  const picture = isCompact
    ? { src: `${LOGOS}/mark.svg`, width: 38, height: 40 }
    : { src: `${LOGOS}/wordmark.svg`, width: 208, height: 48 };
  return (
    <Box component={Link} to="/app" sx={{ display: 'inline-block', flexShrink: 0 }}>
      <img alt="Logo" {...picture} />
    </Box>
  );
}
