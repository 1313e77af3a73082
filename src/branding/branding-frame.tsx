import Box from '@mui/material/Box';
import { useEffect, useRef, useState } from 'react';

/** Has a frame tell its height: once its text and then its pictures are there, and whenever its width changes. */
const getResizeScript = (iframeId: string) => `
<script>
  const sendHeight = () =>
    parent.postMessage({ type: 'resize', height: document.body.scrollHeight, iframeId: ${JSON.stringify(iframeId)} }, '*');
  addEventListener('DOMContentLoaded', sendHeight);
  addEventListener('load', sendHeight);
  addEventListener('resize', sendHeight);
</script>`;

/** The document for a frame that tells its height; the empty text for one that has nothing to show. */
export function getIframeHtml(htmlContent: string | undefined, iframeId: string): string {
  if (!htmlContent) return '';
  const script = getResizeScript(iframeId);
  // A function, since the content of the script must not be read as a pattern.
  if (htmlContent.includes('<body')) return htmlContent.replace('</body>', () => `${script}</body>`);
  return `<body>${htmlContent}${script}</body>`;
}

interface Props {
  /** No two frames of a page may share it. */
  iframeId: string;
  title: string;
  html: string | undefined;
}

/** The team's header or footer, shut off from the page around it and as high as its content. */
export function BrandingFrame({ iframeId, title, html }: Props) {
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
      title={title}
      sandbox="allow-scripts"
      srcDoc={getIframeHtml(html, iframeId)}
      sx={{ display: 'block', width: 1, height, border: 0 }}
    />
  );
}
