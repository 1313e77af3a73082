import { Box } from '@mui/material';
import { type ClipboardEvent, type CSSProperties, useMemo } from 'react';
import { sanitizeRichText } from '../ui/clipboard/clipboard.ts';
import { markdownToHtml } from '../ui/markdown.ts';

interface Props {
  /** Markdown, which may hold HTML. */
  content: string;
  style?: CSSProperties;
}

/** Copies a selection with the same plain text that copying the whole gives. */
function copySelection(event: ClipboardEvent): void {
  const selection = getSelection();
  if (!selection?.rangeCount) return;
  const holder = document.createElement('div');
  holder.append(selection.getRangeAt(0).cloneContents());
  event.clipboardData.setData('text/html', holder.innerHTML);
  event.clipboardData.setData('text/plain', sanitizeRichText(holder.innerHTML).trim());
  event.preventDefault();
}

/** Formatted text that somebody else wrote. A table that is too wide scrolls by itself. */
export function ReadOnlyRichTextViewer({ content, style }: Props) {
  const html = useMemo(() => markdownToHtml(content), [content]);
  return (
    <Box
      style={style}
      onCopy={copySelection}
      sx={{
        border: 1,
        borderColor: 'greyBase.96',
        borderRadius: 1,
        bgcolor: 'background.paper',
        px: 2,
        py: 4,
        typography: 'body2',
        overflowWrap: 'anywhere',
        '& > :first-of-type': { mt: 0 },
        '& > :last-child': { mb: 0 },
        '& h1, & h2, & h3, & h4': { typography: 'h5' },
        '& ul, & ol': { pl: 3, my: 1 },
        '& pre': { overflowX: 'auto' },
        '& table': {
          display: 'block',
          overflowX: 'auto',
          overflowWrap: 'normal',
          borderCollapse: 'collapse',
          my: 2,
        },
        '& th, & td': {
          border: 1,
          borderColor: 'greyBase.96',
          px: 1,
          py: 0.5,
          textAlign: 'left',
          verticalAlign: 'top',
        },
        '& th': { bgcolor: 'elevation.2' },
        // The last column holds sentences more often than not.
        '& td:last-child': { minWidth: { xs: 120, sm: 200 } },
      }}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: it was sanitised above
      dangerouslySetInnerHTML={{ __html: html || 'No content' }}
    />
  );
}
