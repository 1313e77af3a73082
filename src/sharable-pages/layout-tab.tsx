import { Box, ButtonBase, Typography } from '@mui/material';
import type { LayoutId } from '../sharing/page-tables.ts';

/** Windows that are wide enough to show the page beside the editor's tabs. */
export const EDITOR_COLUMNS = '@media (min-width: 1120px)';

type Block = [x: number, y: number, width: number, height: number];

/** The layouts with their pictures, drawn as blocks on a field of 192 by 192. */
const LayoutTemplates: { id: LayoutId; caption: string; blocks: Block[] }[] = [
  {
    id: 'stacked',
    caption: 'Stacked',
    blocks: [16, 72, 128].map((y) => [48, y, 96, 48]),
  },
  {
    id: 'feature',
    caption: 'Feature',
    blocks: [
      [16, 16, 96, 76],
      [120, 16, 56, 34],
      [120, 58, 56, 34],
      [16, 100, 56, 34],
      [16, 142, 56, 34],
      [80, 100, 96, 76],
    ],
  },
  {
    id: 'uniform',
    caption: 'Uniform',
    blocks: [16, 72, 128].flatMap((y): Block[] => [
      [16, y, 76, 48],
      [100, y, 76, 48],
    ]),
  },
  {
    id: 'mixed',
    caption: 'Mixed',
    blocks: [
      ...[16, 128].flatMap((y): Block[] => [16, 72, 128].map((x) => [x, y, 48, 48])),
      [16, 72, 76, 48],
      [100, 72, 76, 48],
    ],
  },
];

interface Props {
  selected: LayoutId;
  onSelect: (layoutId: LayoutId) => void;
}

export function LayoutTab({ selected, onSelect }: Props) {
  return (
    <>
      <Typography variant="h4" component="h2" sx={{ mb: 2 }}>
        Layout
      </Typography>
      <Box
        sx={{
          display: 'grid',
          gridTemplateColumns: { xs: '1fr 1fr', sm: 'repeat(4, 1fr)' },
          gap: 2,
          [EDITOR_COLUMNS]: { gridTemplateColumns: '1fr 1fr' },
        }}
      >
        {LayoutTemplates.map(({ id, caption, blocks }) => (
          <ButtonBase
            key={id}
            aria-pressed={id === selected}
            onClick={() => onSelect(id)}
            sx={{
              flexDirection: 'column',
              p: 1,
              gap: 0.5,
              borderRadius: 1,
              outline: id === selected ? 2 : 1,
              outlineStyle: 'solid',
              outlineColor: id === selected ? 'primary.main' : 'divider',
              bgcolor: 'background.paper',
            }}
          >
            <Box component="svg" viewBox="0 0 192 192" aria-hidden sx={{ width: 1, fill: '#CCCBCC' }}>
              {blocks.map(([x, y, width, height]) => (
                <rect key={`${x} ${y}`} {...{ x, y, width, height }} rx={4} />
              ))}
            </Box>
            <Typography sx={{ fontWeight: 600 }}>{caption}</Typography>
          </ButtonBase>
        ))}
      </Box>
    </>
  );
}
