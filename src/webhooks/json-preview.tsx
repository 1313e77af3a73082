import { Box, IconButton, Tooltip } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import { useVirtualizer } from '@tanstack/react-virtual';
import { useMemo, useRef } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { toHtml } from '../ui/clipboard/clipboard.ts';
import { useCopyAndTell } from '../ui/clipboard/copy-and-tell.ts';

const LINE_HEIGHT = 18;

const TOKEN = /("(?:\\.|[^"\\])*")(\s*:)?|\b(?:true|false|null)\b|-?\d[\d.eE+-]*/g;

/** Splits a line of JSON into parts whose classes give them their colours. */
function colour(line: string) {
  const parts = [];
  let end = 0;
  for (const match of line.matchAll(TOKEN)) {
    const [token, text, colon] = match;
    const kind = colon ? 'name' : text ? 'text' : 'value';
    parts.push(
      line.slice(end, match.index),
      <span key={match.index} className={kind}>
        {text ?? token}
      </span>,
      colon,
    );
    end = match.index + token.length;
  }
  return [...parts, line.slice(end)];
}

interface Props {
  data: unknown;
  showLineNumbers?: boolean;
  sx?: SxProps<Theme>;
}

/** A value as formatted JSON, with a button to copy it. Only the lines in view are drawn. */
export function JsonPreview({ data, showLineNumbers = true, sx = {} }: Props) {
  const copy = useCopyAndTell();
  const text = useMemo(() => JSON.stringify(data, null, 2) ?? '', [data]);
  // No line while there is no text: the list would keep an empty one's place, and begin above the view later.
  const lines = useMemo(() => (text ? text.split('\n') : []), [text]);
  const scroller = useRef<HTMLPreElement>(null);
  const { getTotalSize, getVirtualItems, measureElement } = useVirtualizer({
    count: lines.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => LINE_HEIGHT,
    overscan: 20,
  });
  return (
    <Box sx={[{ position: 'relative', minHeight: 0 }, ...(Array.isArray(sx) ? sx : [sx])]}>
      <Tooltip title="Copy" disableInteractive>
        <IconButton
          aria-label="Copy"
          size="small"
          onClick={() => text && copy(toHtml(text), text)}
          sx={{ position: 'absolute', zIndex: 1, top: 4, right: 16, bgcolor: 'background.paper' }}
        >
          <AppIcon icon="mdi:content-copy" fontSize="small" />
        </IconButton>
      </Tooltip>
      <Box
        component="pre"
        ref={scroller}
        // Focusable, so that the keyboard can scroll it.
        tabIndex={0}
        aria-label="JSON"
        sx={{
          height: '100%',
          m: 0,
          py: 1.5,
          overflowY: 'auto',
          bgcolor: 'background.paper',
          fontSize: 12,
          lineHeight: `${LINE_HEIGHT}px`,
          whiteSpace: 'pre-wrap',
          overflowWrap: 'anywhere',
          '& > div': { position: 'relative' },
          '& > div > div': {
            position: 'absolute',
            top: 0,
            width: '100%',
            pl: showLineNumbers ? 6 : 1.5,
            pr: 1.5,
          },
          '& > div > div::before': showLineNumbers
            ? { content: 'attr(data-line)', position: 'absolute', left: 12, color: 'text.disabled' }
            : {},
          '& .name': { color: 'blueBase.30' },
          '& .text': { color: 'greenBase.30' },
          '& .value': { color: 'redBase.30' },
        }}
      >
        <div style={{ height: getTotalSize() }}>
          {getVirtualItems().map(({ index, start }) => (
            <div
              key={index}
              ref={measureElement}
              data-index={index}
              data-line={index + 1}
              style={{ transform: `translateY(${start}px)` }}
            >
              {colour(lines[index] ?? '')}
            </div>
          ))}
        </div>
      </Box>
    </Box>
  );
}
