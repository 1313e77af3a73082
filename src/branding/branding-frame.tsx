import { Box } from '@mui/material';
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { BrandingLayoutHtml } from './branding.ts';
import { RESIZE_SCRIPT } from './resize-script.ts';

/** Document for a frame that reports its height. */
function getIframeHtml(htmlContent: string): string {
  const script = `<script>${RESIZE_SCRIPT}</script>`;
  // A function as the replacement, since "$" in the script would be read as a pattern.
  if (htmlContent.includes('<body')) return htmlContent.replace('</body>', () => `${script}</body>`);
  return `<body>${htmlContent}${script}</body>`;
}

interface FrameProps {
  /** Unique on the page. */
  iframeId: string;
  title: string;
  html: string;
  onSized?: () => void;
}

/** Frame with the team's header or footer, shut off from the page around it and as high as its content. */
function AutoResizingIframe({ iframeId, title, html, onSized }: FrameProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [height, setHeight] = useState<number>();
  const tellSize = useEffectEvent(() => onSized?.());
  useEffect(() => {
    const resize = ({ source, data }: MessageEvent) => {
      const isOurs = source !== null && source === frame.current?.contentWindow;
      if (!isOurs || data?.type !== 'resize' || data.iframeId !== iframeId) return;
      if (typeof data.height !== 'number') return;
      setHeight(data.height);
      tellSize();
    };
    addEventListener('message', resize);
    return () => removeEventListener('message', resize);
  }, [iframeId]);
  return (
    <Box
      component="iframe"
      ref={frame}
      name={iframeId}
      title={title}
      sandbox="allow-scripts"
      srcDoc={getIframeHtml(html)}
      // Browsers don't draw a frame without any height, and it could not tell its own.
      sx={{ display: 'block', width: 1, height: height ?? '1px', border: 0 }}
    />
  );
}

/** Time after which a page no longer waits for its header, whose pictures may be slow. */
const LONGEST_WAIT_MS = 3000;

interface Props {
  branding?: BrandingLayoutHtml;
  /** End of the frames' titles. */
  place?: string;
  children: ReactNode;
}

/** Content between the team's header and footer. It appears once it has its place below the header. */
export function BrandedContent({ branding, place = '', children }: Props) {
  const [isPlaced, setIsPlaced] = useState(!branding?.header);
  useEffect(() => {
    const timer = setTimeout(() => setIsPlaced(true), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <>
      {branding?.header && (
        <AutoResizingIframe
          iframeId="header"
          title={`Description of header${place}`}
          html={branding.header}
          onSized={() => setIsPlaced(true)}
        />
      )}
      <Box sx={{ display: 'contents', visibility: isPlaced ? undefined : 'hidden' }}>
        {children}
        {branding?.footer && (
          <AutoResizingIframe
            iframeId="footer"
            title={`Description of footer${place}`}
            html={branding.footer}
          />
        )}
      </Box>
    </>
  );
}
