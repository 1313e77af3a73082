import { Box, Divider, Menu, MenuItem } from '@mui/material';
import type { ChainedCommands, Editor } from '@tiptap/core';
import { Selection } from '@tiptap/pm/state';
import { type MouseEvent, type ReactNode, useState } from 'react';
import { flushSync } from 'react-dom';

type Entry = [label: string, apply: (chain: ChainedCommands) => ChainedCommands];

const INSERT: Entry[] = [
  ['Insert Row Above', (chain) => chain.addRowBefore()],
  ['Insert Row Below', (chain) => chain.addRowAfter()],
  ['Insert Column Left', (chain) => chain.addColumnBefore()],
  ['Insert Column Right', (chain) => chain.addColumnAfter()],
];
const DELETE: Entry[] = [
  ['Delete Row', (chain) => chain.deleteRow()],
  ['Delete Column', (chain) => chain.deleteColumn()],
];

/** Puts the cursor into the clicked table cell; false if the click hit none. */
function focusCellFromClick({ view }: Editor, { target }: MouseEvent): boolean {
  const cell = (target as Element).closest('td, th');
  if (!cell || !view.dom.contains(cell)) return false;
  const start = view.state.doc.resolve(view.posAtDOM(cell, 0));
  view.dispatch(view.state.tr.setSelection(Selection.near(start)));
  view.focus();
  return true;
}

/** Opens a menu for rows and columns on a right click in a table. */
export function TableContextMenu({ editor, children }: { editor: Editor; children: ReactNode }) {
  const [position, setPosition] = useState<{ left: number; top: number }>();
  const close = () => {
    flushSync(() => setPosition(undefined));
    editor.view.focus();
  };

  const open = (event: MouseEvent) => {
    if (!focusCellFromClick(editor, event)) return;
    event.preventDefault();
    setPosition({ left: event.clientX, top: event.clientY });
  };

  const entry = ([label, apply]: Entry) => (
    <MenuItem
      key={label}
      onClick={() => {
        apply(editor.chain()).run();
        close();
      }}
    >
      {label}
    </MenuItem>
  );

  return (
    <>
      <Box onContextMenu={open}>{children}</Box>
      <Menu
        open={position !== undefined}
        onClose={close}
        anchorReference="anchorPosition"
        anchorPosition={position}
        onContextMenu={(event) => event.preventDefault()}
        slotProps={{ list: { 'aria-label': 'Table' } }}
      >
        {INSERT.map(entry)}
        <Divider />
        {DELETE.map(entry)}
      </Menu>
    </>
  );
}
