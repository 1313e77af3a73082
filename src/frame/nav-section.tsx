import { Button, ButtonBase, Divider, Menu, MenuItem, Stack } from '@mui/material';
import { useState, useSyncExternalStore } from 'react';
import { Link, useLocation } from 'react-router';
import { currentRoute } from '../core/desktop-form.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { countOverflow, type NavItemConfig } from './nav-items.ts';

function useWindowWidth(): number {
  return useSyncExternalStore(
    (listener) => {
      window.addEventListener('resize', listener);
      return () => window.removeEventListener('resize', listener);
    },
    () => window.innerWidth,
  );
}

/** Returns to the top of the page that is open already, since lists open where they were left. */
const goUp = ({ action }: NavItemConfig) => {
  if (currentRoute() === action) window.scrollTo(0, 0);
};

function NavItem({ item, active }: { item: NavItemConfig; active: boolean }) {
  return (
    <ButtonBase
      component={Link}
      to={item.action}
      aria-label={item.ariaLabel}
      aria-current={active ? 'page' : undefined}
      onMouseEnter={item.onMouseEnter}
      onClick={() => goUp(item)}
      sx={({ customOutlines }) => ({
        position: 'relative',
        height: 48,
        gap: 0.5,
        px: 0.5,
        typography: 'body2',
        fontWeight: 600,
        color: active ? 'primary.main' : 'text.secondary',
        '&:hover, &.Mui-focusVisible': { color: 'primary.main' },
        '&.Mui-focusVisible': { ...customOutlines.primaryFocused, outlineOffset: -2, borderRadius: 1 },
        '&::after': {
          content: '""',
          position: 'absolute',
          inset: 'auto 0 0',
          height: 4,
          borderRadius: '4px 4px 0 0',
          bgcolor: active ? 'primary.main' : 'transparent',
        },
      })}
    >
      {item.icon && <AppIcon icon={item.icon} />}
      {item.title}
    </ButtonBase>
  );
}

function OverflowMenu({
  items,
  isActive,
}: {
  items: NavItemConfig[];
  isActive: (item: NavItemConfig) => boolean;
}) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const close = () => setAnchor(null);
  return (
    <>
      <Button
        color="grey"
        size="small"
        aria-haspopup="menu"
        aria-expanded={Boolean(anchor)}
        endIcon={<AppIcon icon="mdi:chevron-down" />}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
        sx={{ px: 0.5, minWidth: 0, '& .MuiButton-endIcon': { ml: 0, mr: -0.5 } }}
      >
        More
      </Button>
      <Menu anchorEl={anchor} open={Boolean(anchor)} onClose={close}>
        {items.flatMap((item, index) => [
          index > 0 && <Divider key={`above ${item.action}`} />,
          <MenuItem
            key={item.action}
            component={Link}
            to={item.action}
            aria-label={item.ariaLabel}
            aria-current={isActive(item) ? 'page' : undefined}
            onMouseEnter={item.onMouseEnter}
            onClick={() => {
              goUp(item);
              close();
            }}
            sx={isActive(item) ? { bgcolor: 'primary.lightest', color: 'text.primary' } : undefined}
          >
            {item.action.includes('settings') ? 'Team Settings' : item.title}
          </MenuItem>,
        ])}
      </Menu>
    </>
  );
}

/** Navigation items; on narrow windows the last ones move into a menu. */
export function NavSection({ navConfig }: { navConfig: NavItemConfig[] }) {
  const { pathname } = useLocation();
  const shown = Math.max(navConfig.length - countOverflow(useWindowWidth()), 0);
  const overflow = navConfig.slice(shown);
  const isActive = (item: NavItemConfig) => item.match.test(pathname);
  return (
    <Stack
      component="nav"
      aria-label="Main"
      direction="row"
      spacing={{ xs: 0.5, md: 2 }}
      sx={{ alignItems: 'center' }}
    >
      {navConfig.slice(0, shown).map((item) => (
        <NavItem key={item.action} item={item} active={isActive(item)} />
      ))}
      {overflow.length > 0 && <OverflowMenu items={overflow} isActive={isActive} />}
    </Stack>
  );
}
