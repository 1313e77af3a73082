import { IconButton } from '@mui/material';
import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { AppIcon } from '../app-icon.tsx';
import { dragStyles, HANDLE_PROPS, useDragOrder } from './drag-order.ts';

/** The list. Its scroll bar is at the left, so that the selected entry joins the card at its right. */
const List = styled('ul')(({ theme }) => ({
  listStyle: 'none',
  margin: 0,
  padding: 0,
  maxHeight: '65vh',
  overflowY: 'auto',
  direction: 'rtl',
  [theme.breakpoints.down('md')]: { maxHeight: '30vh' },
}));

const Item = styled('li')(({ theme }) => ({
  direction: 'ltr',
  display: 'flex',
  alignItems: 'center',
  gap: theme.spacing(0.5),
  minHeight: 48,
  padding: theme.spacing(0, 1),
  borderRadius: '8px 0 0 8px',
  color: theme.palette.text.secondary,
  transition: theme.transitions.create(['min-height', 'opacity']),
  '@starting-style': { minHeight: 0, opacity: 0 },
  [theme.breakpoints.down('md')]: { borderRadius: 8 },
  '&:hover, &[aria-current]': { backgroundColor: theme.palette.background.paper },
  '&[aria-current]': { color: theme.palette.text.primary },
  '& .choose': {
    flexGrow: 1,
    display: 'flex',
    alignItems: 'center',
    gap: theme.spacing(1),
    minWidth: 0,
    padding: theme.spacing(1, 0.5),
    border: 0,
    background: 'none',
    font: 'inherit',
    fontWeight: 700,
    color: 'inherit',
    textAlign: 'left',
    cursor: 'pointer',
  },
  '& .name': { flexGrow: 1, minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  ...dragStyles(theme),
}));

interface Props<Entry> {
  label: string;
  entries: Entry[];
  selectedIndex: number;
  onSelect: (id: string) => void;
  isComplete: (entry: Entry, index: number) => boolean;
  /** Makes the entries draggable, and is called with the new order. */
  onMove?: (from: number, to: number) => void;
  onRemove?: (index: number) => void;
  /** Picture before each name. */
  picture?: ReactNode;
}

/** List of entries to select, each marked as complete or incomplete. */
export function EntryList<Entry extends { id: string; name: string }>({
  label,
  entries,
  selectedIndex,
  onSelect,
  isComplete,
  onMove,
  onRemove,
  picture,
}: Props<Entry>) {
  const { listProps, entryProps } = useDragOrder((from, to) => onMove?.(from, to));
  return (
    <List aria-label={label} {...(onMove && listProps)}>
      {entries.map((entry, index) => (
        <Item
          key={entry.id}
          aria-current={index === selectedIndex || undefined}
          {...(onMove && entryProps(index))}
        >
          {onMove && (
            <IconButton
              size="small"
              aria-label={`Move ${entry.name}`}
              {...HANDLE_PROPS}
              sx={{ cursor: 'inherit', color: 'text.disabled' }}
            >
              <AppIcon icon="mdi:drag" />
            </IconButton>
          )}
          <button type="button" className="choose" onClick={() => onSelect(entry.id)}>
            {picture}
            <span className="name">{entry.name}</span>
            {isComplete(entry, index) ? (
              <AppIcon icon="mdi:check-circle" aria-label="Complete" sx={{ color: 'success.dark' }} />
            ) : (
              <AppIcon icon="mdi:alert-outline" aria-label="Incomplete" sx={{ color: 'warning.main' }} />
            )}
          </button>
          {onRemove && (
            <IconButton
              size="small"
              color="error"
              aria-label={`Remove ${entry.name}`}
              onClick={() => onRemove(index)}
            >
              <AppIcon icon="mdi:delete-outline" />
            </IconButton>
          )}
        </Item>
      ))}
    </List>
  );
}
