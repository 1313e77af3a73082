import { Box, Chip, MenuItem, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import type { MeetingNote } from '../../meetings/meeting-details.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { IconButtonTooltip } from '../../ui/icon-button-tooltip.tsx';
import { PassingSelect } from '../../ui/menus/passing-select.tsx';
import { OverflowSpan } from '../../ui/overflow-span.tsx';

interface Props {
  notes: MeetingNote[];
  selectedId?: string;
  onSelect: (noteId: string) => void;
  /** Called after a choice, once nothing keeps the focus any more. */
  onChosen: () => void;
  onAdd: () => void;
}

/** Choice of the category under which notes are typed: chips beside the editor, or a menu above it. */
export function CategorySelector(props: Props) {
  const isWide = useMediaQuery('(min-width: 960px)', { noSsr: true });
  return isWide ? <DesktopCategorySelector {...props} /> : <MobileCategorySelector {...props} />;
}

const AddButton = ({ onAdd }: Pick<Props, 'onAdd'>) => (
  <IconButtonTooltip title="Add a category" size="small" onClick={onAdd}>
    <AppIcon icon="mdi:plus" />
  </IconButtonTooltip>
);

function DesktopCategorySelector({ notes, selectedId, onSelect, onChosen, onAdd }: Props) {
  return (
    <Stack sx={{ gap: 1, width: { xs: 150, lg: 192 }, flexShrink: 0 }}>
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between' }}>
        <Typography variant="h5" component="h3" sx={{ textTransform: 'uppercase' }}>
          Categories
        </Typography>
        <AddButton onAdd={onAdd} />
      </Stack>
      <Stack
        role="group"
        aria-label="Categories"
        sx={{ gap: 1, maxHeight: 'calc(100vh - 380px)', overflowY: 'auto', scrollbarWidth: 'none', p: 0.25 }}
      >
        {notes.map(({ $id, name }) => (
          <Chip
            key={$id}
            label={<OverflowSpan>{name}</OverflowSpan>}
            color={$id === selectedId ? 'primary' : 'default'}
            aria-pressed={$id === selectedId}
            onClick={() => {
              onSelect($id);
              onChosen();
            }}
            sx={{ justifyContent: 'flex-start', flexShrink: 0 }}
          />
        ))}
      </Stack>
    </Stack>
  );
}

function MobileCategorySelector({ notes, selectedId, onSelect, onChosen, onAdd }: Props) {
  const hasLabel = useMediaQuery((theme) => theme.breakpoints.up('md'), { noSsr: true });
  return (
    <Box>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
        {hasLabel && <Typography sx={{ fontWeight: 600 }}>Note Categories</Typography>}
        <AddButton onAdd={onAdd} />
      </Stack>
      <PassingSelect
        fullWidth
        value={selectedId ?? ''}
        disabled={notes.length === 0}
        onChange={({ target }) => onSelect(target.value)}
        inputProps={{ 'aria-label': 'Note Category' }}
        onClosed={onChosen}
      >
        {notes.map(({ $id, name }) => (
          <MenuItem key={$id} value={$id}>
            {name}
          </MenuItem>
        ))}
      </PassingSelect>
    </Box>
  );
}
