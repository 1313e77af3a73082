import { Box, ButtonBase, Paper, Typography } from '@mui/material';
import { useController } from 'react-hook-form';
import type { FooterTemplate, HeaderTemplate } from './branding-tables.ts';

type Mark = [x: number, y: number, width: number, height: number, isStrong?: boolean];

/** Sketches of the templates: marks on a field of 160 by 56, of which the strong ones stand for pictures. */
const headerTemplates: Record<HeaderTemplate, Mark[]> = {
  '1-header': [
    [10, 16, 24, 24, true],
    [42, 18, 44, 8],
    [42, 31, 32, 5],
    [114, 20, 36, 5],
    [122, 30, 28, 5],
  ],
  '2-header': [
    [68, 6, 24, 18, true],
    [54, 28, 52, 7],
    [60, 38, 40, 4],
    [46, 46, 30, 4],
    [84, 46, 30, 4],
  ],
  '3-header': [
    [0, 0, 160, 56, true],
    [10, 32, 48, 7],
    [10, 43, 32, 5],
    [118, 43, 32, 5],
  ],
  '4-header': [
    [126, 12, 24, 24, true],
    [10, 12, 52, 8],
    [10, 24, 36, 5],
    [10, 34, 28, 4],
    [0, 50, 160, 6, true],
  ],
};

const footerTemplates: Record<FooterTemplate, Mark[]> = {
  '1-footer': [
    [52, 12, 56, 7],
    [60, 24, 40, 5],
    [40, 36, 22, 4],
    [69, 36, 22, 4],
    [98, 36, 22, 4],
  ],
  '2-footer': [
    [10, 16, 52, 7],
    [10, 28, 40, 5],
    [118, 16, 32, 4],
    [118, 25, 32, 4],
    [118, 34, 32, 4],
  ],
};

/** Choice of the templates, which arrange the elements of header and footer. */
export function BrandingLayout() {
  return (
    <>
      <Templates title="Header" name="header.templateId" templates={headerTemplates} />
      <Templates title="Footer" name="footer.templateId" templates={footerTemplates} />
    </>
  );
}

interface Props {
  title: string;
  name: string;
  templates: Record<string, Mark[]>;
}

function Templates({ title, name, templates }: Props) {
  const { field } = useController({ name });
  return (
    <Paper variant="outlined" component="section" aria-label={title} sx={{ p: 2, mb: 2 }}>
      <Typography variant="h5" component="h3" sx={{ mb: 1.5 }}>
        {title}
      </Typography>
      <Box sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 1.5 }}>
        {Object.entries(templates).map(([id, marks], index) => (
          <ButtonBase
            key={id}
            aria-label={`${title} ${index + 1}`}
            aria-pressed={field.value === id}
            onClick={() => field.onChange(id)}
            sx={{
              aspectRatio: '160 / 56',
              borderRadius: 1,
              overflow: 'hidden',
              border: 2,
              borderColor: field.value === id ? 'primary.main' : 'divider',
            }}
          >
            <Box
              component="svg"
              viewBox="0 0 160 56"
              preserveAspectRatio="xMidYMid slice"
              aria-hidden
              sx={{ width: 1, height: 1, fill: '#85888F' }}
            >
              {marks.map(([x, y, width, height, isStrong]) => (
                <rect
                  key={`${x} ${y} ${width}`}
                  {...{ x, y, width, height }}
                  rx={width < 160 ? 2 : 0}
                  fill={isStrong ? '#E9A2FB' : undefined}
                />
              ))}
            </Box>
          </ButtonBase>
        ))}
      </Box>
    </Paper>
  );
}
