import { Box, Divider, IconButton, Paper, Stack, TextField, Typography } from '@mui/material';
import { useBrandingLayout } from '../branding/branding.ts';
import { BrandedContent } from '../branding/branding-frame.tsx';
import { LONGEST_PAGE_TITLE } from '../core/text-limits.ts';
import { MOST_DESCRIPTION } from '../sharing/page-tables.ts';
import { datasourceKey } from '../sharing/sharable-pages.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { Loading } from '../ui/loading.tsx';
import { moveItem, namedItems, type PageDraft } from './page-draft.ts';
import { PageItemCard } from './page-item-card.tsx';
import type { PageItem } from './page-items.ts';
import { PageLayout } from './page-layout.tsx';

interface Props {
  teamId: string;
  draft: PageDraft;
  change: (part: Partial<PageDraft>) => void;
}

/** The page as its readers will see it, with editable texts and items that can be reordered. */
export function SharablePreview({ teamId, draft, change }: Props) {
  const { title, description, layoutId, items, nicknames } = draft;
  const { data: branding, isLoading } = useBrandingLayout(teamId);
  // Waits for the layout, so that the page doesn't move when its header appears.
  if (isLoading) return <Loading size={24} />;
  const rename = (item: PageItem, nickname: string) =>
    change({ nicknames: { ...nicknames, [datasourceKey(item)]: nickname } });
  return (
    <Paper variant="outlined" sx={{ maxWidth: '8.5in', mx: 'auto', overflow: 'hidden' }}>
      <BrandedContent branding={branding} place=" within the ifram">
        <Stack sx={{ gap: 3, p: { xs: 2, sm: 3 } }}>
          <TextField
            fullWidth
            placeholder="Untitled Page"
            value={title}
            onChange={({ target }) => change({ title: target.value })}
            slotProps={{ htmlInput: { 'aria-label': 'Title', maxLength: LONGEST_PAGE_TITLE } }}
          />
          <TextField
            fullWidth
            multiline
            rows={3}
            placeholder="Enter description"
            value={description}
            onChange={({ target }) => change({ description: target.value })}
            slotProps={{
              htmlInput: { 'aria-label': 'Description', maxLength: MOST_DESCRIPTION },
              formHelperText: { sx: { textAlign: 'right' }, error: description.length >= MOST_DESCRIPTION },
            }}
            helperText={`${description.length}/${MOST_DESCRIPTION}`}
          />
          {items.length === 0 && (
            <Typography color="textSecondary" sx={{ py: 8, textAlign: 'center' }}>
              Add a video or document here to get started
            </Typography>
          )}
          <PageLayout
            layoutId={layoutId}
            items={namedItems(draft)}
            keyOf={datasourceKey}
            renderItem={(item, index, isNarrow) => (
              <Stack direction="row" sx={{ gap: 1 }}>
                <MoveButton
                  position={index + 1}
                  title={item.nickname || item.title}
                  onMove={(by) => change({ items: moveItem(items, index, by) })}
                />
                <Box sx={{ minWidth: 0, flexGrow: 1 }}>
                  <PageItemCard
                    teamId={teamId}
                    item={item}
                    isNarrow={isNarrow}
                    onRename={(nickname) => rename(item, nickname)}
                  />
                </Box>
              </Stack>
            )}
          />
        </Stack>
      </BrandedContent>
    </Paper>
  );
}

interface MoveProps {
  position: number;
  title: string;
  onMove: (by: 1 | -1) => void;
}

function MoveButton({ position, title, onMove }: MoveProps) {
  return (
    <Stack
      sx={{
        alignSelf: 'flex-start',
        alignItems: 'center',
        mt: 6.5,
        border: 1,
        borderColor: 'divider',
        borderRadius: 1,
      }}
    >
      <IconButton size="small" aria-label={`Move "${title}" up`} onClick={() => onMove(-1)}>
        <AppIcon icon="mdi:arrow-up" />
      </IconButton>
      <Divider flexItem />
      <Typography sx={{ fontWeight: 700, py: 0.5 }}>{position}</Typography>
      <Divider flexItem />
      <IconButton size="small" aria-label={`Move "${title}" down`} onClick={() => onMove(1)}>
        <AppIcon icon="mdi:arrow-down" />
      </IconButton>
    </Stack>
  );
}
