import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import DOMPurify from 'dompurify';
import { useMemo } from 'react';

/** Takes out whatever could run. */
export const sanitizeHtml = (html: string) =>
  DOMPurify.sanitize(html, { USE_PROFILES: { html: true }, FORBID_TAGS: ['style', 'form'] });

/** Shows stored HTML as formatted text. */
export function HtmlContent({ html, sx }: { html: string; sx?: SxProps<Theme> }) {
  const clean = useMemo(() => sanitizeHtml(html), [html]);
  return (
    <Box
      sx={[
        { overflowWrap: 'anywhere', '& > :first-of-type': { mt: 0 }, '& ul, & ol': { pl: 3 } },
        ...(Array.isArray(sx) ? sx : [sx]),
      ]}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: it was sanitised above
      dangerouslySetInnerHTML={{ __html: clean }}
    />
  );
}
