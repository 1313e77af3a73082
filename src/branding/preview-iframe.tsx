import { Box } from '@mui/material';
import { useState } from 'react';

/** Style with which a document opens at its footer. */
const AT_FOOTER = '<style>footer{scroll-initial-target:nearest}</style></head>';

interface Props {
  html: string;
  /** Whether the footer is to be in sight, since it is being edited. */
  showsFooter: boolean;
}

/**
 * Preview that is shut off from the page around it. Each document has a frame of its own, since a second one in the same
 * frame would be a step in the browser's history. The frame before stays until the next one is loaded.
 */
export function PreviewIframe({ html, showsFooter }: Props) {
  const next = showsFooter ? html.replace('</head>', AT_FOOTER) : html;
  const [loaded, setLoaded] = useState(next);
  return (
    <Box
      sx={{
        position: 'sticky',
        top: 190,
        // As high as the window allows, so that the footer is in sight.
        height: { xs: 720, sm: 'clamp(440px, 100dvh - 210px, 720px)' },
        borderRadius: 1,
        boxShadow: 1,
        overflow: 'hidden',
      }}
    >
      {[...new Set([loaded, next])].map((document) => (
        <Box
          key={document}
          component="iframe"
          title={document === loaded ? 'Preview' : undefined}
          sandbox=""
          srcDoc={document}
          onLoad={() => setLoaded(document)}
          sx={{
            position: 'absolute',
            width: 1,
            height: 1,
            border: 0,
            visibility: document === loaded ? 'visible' : 'hidden',
          }}
        />
      ))}
    </Box>
  );
}
