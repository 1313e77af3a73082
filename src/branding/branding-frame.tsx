import { Box } from '@mui/material';
import { useEffect, useRef, useState } from 'react';
import { RESIZE_SCRIPT } from './resize-script.ts';

/** Document for a frame that reports its height; an empty text when there is nothing to show. */
function getIframeHtml(htmlContent: string | undefined): string {
  if (!htmlContent) return '';
  const script = `<script>${RESIZE_SCRIPT}</script>`;
  // A function as the replacement, since "$" in the script would be read as a pattern.
  if (htmlContent.includes('<body')) return htmlContent.replace('</body>', () => `${script}</body>`);
  return `<body>${htmlContent}${script}</body>`;
}

interface Props {
  /** Unique on the page. */
  iframeId: string;
  title: string;
  html: string | undefined;
}

/** Frame with the team's header or footer, shut off from the page around it and as high as its content. */
export function AutoResizingIframe({ iframeId, title, html }: Props) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [height, setHeight] = useState(0);
  useEffect(() => {
    const resize = ({ source, data }: MessageEvent) => {
      const isOurs = source !== null && source === frame.current?.contentWindow;
      if (!isOurs || data?.type !== 'resize' || data.iframeId !== iframeId) return;
      if (typeof data.height === 'number') setHeight(data.height);
    };
    addEventListener('message', resize);
    return () => removeEventListener('message', resize);
  }, [iframeId]);
  if (!html) return null;
  return (
    <Box
      component="iframe"
      ref={frame}
      name={iframeId}
      title={title}
      sandbox="allow-scripts"
      srcDoc={getIframeHtml(html)}
      sx={{ display: 'block', width: 1, height, border: 0 }}
    />
  );
}
