import { Card, Fade, FormHelperText, Stack } from '@mui/material';
import { memo, type ReactNode, useState } from 'react';
import { EntryList } from '../tables/entry-list.tsx';
import type { Entries, FormEntry } from './use-entries.ts';

interface Props<Entry extends FormEntry & { name: string }> {
  label: string;
  list: Entries<Entry>;
  /** Whether all required fields of an entry are filled in. */
  isFilled: (entry: Entry) => boolean;
  /** Shown instead of the list while it is empty. */
  intro?: ReactNode;
  /** Buttons below the list, such as those that add entries. */
  actions: ReactNode;
  renderCard: (index: number, entry: Entry) => ReactNode;
  canMove?: boolean;
  onRemove?: (index: number) => void;
  picture?: ReactNode;
}

interface CardContentProps {
  isShown: boolean;
  index: number;
  children: ReactNode;
}

/** Content of a card. While it is hidden, it is drawn anew only if its fields have another index. */
const CardContent = memo(
  ({ children }: CardContentProps) => children,
  (before, now) => !before.isShown && !now.isShown && before.index === now.index,
);

/** A form's list with the card of its selected entry beside it, or below it in narrow windows. */
export function EntriesEditor<Entry extends FormEntry & { name: string }>({
  label,
  list,
  isFilled,
  intro,
  actions,
  renderCard,
  canMove = false,
  onRemove,
  picture,
}: Props<Entry>) {
  const { entries, selectedIndex, select, move, isWrong, listError } = list;
  const selected = entries[selectedIndex];
  // Opened cards stay, so that their editors keep the undo history.
  const [opened, setOpened] = useState<ReadonlySet<string>>(new Set());
  if (selected && !opened.has(selected.id)) setOpened(new Set(opened).add(selected.id));
  return (
    <Stack direction={{ xs: 'column', md: 'row' }} sx={{ gap: { xs: 2, md: 0 }, alignItems: 'flex-start' }}>
      <Stack sx={{ width: { xs: '100%', md: 'calc(100% / 3)' }, flexShrink: 0, gap: 2 }}>
        {entries.length === 0 ? (
          intro
        ) : (
          <EntryList
            label={label}
            entries={entries}
            selectedIndex={selectedIndex}
            onSelect={select}
            isComplete={(entry, index) => isFilled(entry) && !isWrong(index)}
            onMove={canMove ? move : undefined}
            onRemove={onRemove}
            picture={picture}
          />
        )}
        {listError && (
          <FormHelperText error role="alert" sx={{ m: 0 }}>
            {listError}
          </FormHelperText>
        )}
        <Stack sx={{ gap: 2, pr: { md: 2 } }}>{actions}</Stack>
      </Stack>
      {entries.map(
        (entry, index) =>
          opened.has(entry.id) && (
            <Fade in={entry === selected} key={entry.id} timeout={500}>
              <Card
                elevation={0}
                hidden={entry !== selected}
                sx={{
                  flexGrow: 1,
                  width: { xs: '100%', md: 'auto' },
                  minWidth: 0,
                  minHeight: 300,
                  p: { xs: 2, sm: 3 },
                  border: 0,
                  boxShadow: 'none',
                  borderTopLeftRadius: { md: 0 },
                }}
              >
                <CardContent isShown={entry === selected} index={index}>
                  {renderCard(index, entry)}
                </CardContent>
              </Card>
            </Fade>
          ),
      )}
    </Stack>
  );
}
