import { Box, IconButton, Menu, MenuItem, type SelectChangeEvent } from '@mui/material';
import type { ChainedCommands, Editor } from '@tiptap/core';
import { useEditorState } from '@tiptap/react';
import { type KeyboardEvent, memo, useState } from 'react';
import { flushSync } from 'react-dom';
import { AppIcon, type IconName } from '../app-icon.tsx';
import { PassingSelect } from '../menus/passing-select.tsx';
import { useResizeObserver } from '../use-resize-observer.ts';
import { toolbarStyle } from './style.ts';

type FormatId = 'bold' | 'italic' | 'bulletList' | 'orderedList';

interface Format {
  id: FormatId;
  label: string;
  icon: IconName;
  apply: (chain: ChainedCommands) => ChainedCommands;
}

const FORMATS: Format[] = [
  { id: 'bold', label: 'Bold', icon: 'mdi:format-bold', apply: (chain) => chain.toggleBold() },
  { id: 'italic', label: 'Italic', icon: 'mdi:format-italic', apply: (chain) => chain.toggleItalic() },
  {
    id: 'bulletList',
    label: 'Bullet List',
    icon: 'mdi:format-list-bulleted',
    apply: (chain) => chain.toggleBulletList(),
  },
  {
    id: 'orderedList',
    label: 'Ordered List',
    icon: 'mdi:format-list-numbered',
    apply: (chain) => chain.toggleOrderedList(),
  },
];

/** Styles by heading level. Level 1 is the page's title, so "Heading 1" has level 2. */
const PARAGRAPH_STYLES = [
  { value: '2', label: 'Heading 1', variant: 'h2' },
  { value: '3', label: 'Heading 2', variant: 'h3' },
  { value: 'body', label: 'Normal Text', variant: 'body2' },
] as const;

const SELECTOR_WIDTH = 285;
const SELECTOR_GAP = 24;
const BUTTON_WIDTH = 40;

const DownIcon = ({ className }: { className?: string }) => (
  <AppIcon icon="mdi:chevron-down" fontSize="xlarge" className={className} />
);

interface FormatProps {
  editor: Editor;
  active: Record<FormatId, boolean>;
}

export function EditorToolbar({ editor }: { editor: Editor }) {
  const { ref, width } = useResizeObserver<HTMLDivElement>();
  // In a hidden tab the width is 0, which says nothing about the room.
  const isNarrow = width ? width < SELECTOR_WIDTH + SELECTOR_GAP + FORMATS.length * BUTTON_WIDTH : false;
  return (
    <Box
      ref={ref}
      role="toolbar"
      aria-label="Formatting"
      // A press leaves the focus in the text, since the next letter may follow at once. For the same reason the
      // editor's own `focus` command, which waits for a frame, is used nowhere.
      onMouseDown={(event) => event.preventDefault()}
      sx={toolbarStyle}
    >
      <Tools editor={editor} isNarrow={isNarrow} />
    </Box>
  );
}

/** A component of its own, so that dozens of editors aren't rendered again when their widths are measured. */
const Tools = memo(function Tools({ editor, isNarrow }: { editor: Editor; isNarrow: boolean }) {
  const { paragraphStyle, active } = useEditorState({
    editor,
    selector: () => ({
      paragraphStyle:
        ['2', '3'].find((level) => editor.isActive('heading', { level: Number(level) })) ?? 'body',
      active: Object.fromEntries(FORMATS.map(({ id }) => [id, editor.isActive(id)])) as Record<
        FormatId,
        boolean
      >,
    }),
  });

  const inRow = isNarrow ? FORMATS.slice(0, -2) : FORMATS;

  const changeParagraph = ({ target }: SelectChangeEvent) => {
    const chain = editor.chain();
    if (target.value === 'body') chain.setParagraph().run();
    else chain.setHeading({ level: target.value === '2' ? 2 : 3 }).run();
  };

  return (
    <>
      <PassingSelect
        value={paragraphStyle}
        onChange={changeParagraph}
        IconComponent={DownIcon}
        onClosed={() => editor.view.focus()}
        inputProps={{ 'aria-label': 'Paragraph style' }}
        renderValue={(value) => PARAGRAPH_STYLES.find((style) => style.value === value)?.label}
        sx={{ flex: 1, maxWidth: SELECTOR_WIDTH }}
      >
        {PARAGRAPH_STYLES.map(({ value, label, variant }) => (
          <MenuItem key={value} value={value} sx={{ typography: variant }}>
            {label}
          </MenuItem>
        ))}
      </PassingSelect>
      {inRow.map(({ id, label, icon, apply }) => (
        <IconButton
          key={id}
          aria-label={label}
          aria-pressed={active[id]}
          color={active[id] ? 'primary' : 'default'}
          onClick={() => {
            apply(editor.chain()).run();
            editor.view.focus();
          }}
        >
          <AppIcon icon={icon} />
        </IconButton>
      ))}
      {isNarrow && <EditorToolbarOverflowMenu formats={FORMATS.slice(-2)} editor={editor} active={active} />}
    </>
  );
});

const TYPED_KEY = /^(.|Enter|Backspace|Delete)$/u;

function EditorToolbarOverflowMenu({ formats, editor, active }: FormatProps & { formats: Format[] }) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const close = () => {
    flushSync(() => setAnchor(null));
    editor.view.focus();
  };
  /** The menu stays open for further formats; what is typed closes it and comes into the text. */
  const typeOn = (event: KeyboardEvent) => {
    const { key, target, nativeEvent } = event;
    const isChoice = (key === 'Enter' || key === ' ') && (target as Element).matches('[role^=menuitem]');
    if (isChoice || !TYPED_KEY.test(key)) return;
    event.stopPropagation();
    close();
    const isDone = editor.view.someProp('handleKeyDown', (handle) => handle(editor.view, nativeEvent));
    if (isDone) event.preventDefault();
  };
  return (
    <>
      <IconButton
        aria-label="More formats"
        aria-haspopup="menu"
        aria-expanded={anchor !== null}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
      >
        <AppIcon icon="mdi:dots-vertical" />
      </IconButton>
      <Menu
        anchorEl={anchor}
        open={anchor !== null}
        onClose={close}
        onKeyDownCapture={typeOn}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      >
        {formats.map(({ id, label, icon, apply }) => (
          <MenuItem
            key={id}
            role="menuitemcheckbox"
            aria-checked={active[id]}
            onClick={({ detail, currentTarget }) => {
              apply(editor.chain()).run();
              // After a press, Enter and blanks belong to the text. Who chooses by keys goes on from the entry.
              if (detail > 0) currentTarget.parentElement?.focus();
            }}
            sx={{ color: active[id] ? 'primary.main' : undefined }}
          >
            <AppIcon icon={icon} fontSize="small" />
            &nbsp;{label}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
