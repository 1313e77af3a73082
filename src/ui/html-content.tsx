import { Box } from '@mui/material';
import { useMemo } from 'react';
import { sanitizeHtml } from './sanitize-html.ts';

/** Shows stored HTML as formatted text. */
export function HtmlContent({ html }: { html: string }) {
  const clean = useMemo(() => sanitizeHtml(html), [html]);
  return (
    <Box
      sx={{ overflowWrap: 'anywhere', '& > :first-of-type': { mt: 0 }, '& ul, & ol': { pl: 3 } }}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: it was sanitised above
      dangerouslySetInnerHTML={{ __html: clean }}
    />
  );
}
