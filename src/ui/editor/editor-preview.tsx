import { Box } from '@mui/material';
import { useMemo } from 'react';
import { sanitizeHtml } from '../sanitize-html.ts';
import type { EditorProps } from './editor.tsx';
import { contentStyle, toolbarStyle } from './style.ts';

/** Gives empty paragraphs the height of a line, as they have in the editor. */
const withLines = (html: string) => html.replaceAll('<p></p>', '<p><br></p>') || '<p><br></p>';

/** The content as the editor will show it, to be read while the editor loads. It takes the same space. */
export function EditorPreview({ content, style, disabled = false }: EditorProps) {
  const html = useMemo(() => sanitizeHtml(withLines(content)), [content]);
  return (
    <div aria-busy>
      {!disabled && <Box sx={toolbarStyle} />}
      <Box style={style} sx={contentStyle(disabled)}>
        {/* biome-ignore lint/security/noDangerouslySetInnerHtml: it was sanitised above */}
        <div className="ProseMirror" dangerouslySetInnerHTML={{ __html: html }} />
      </Box>
    </div>
  );
}
