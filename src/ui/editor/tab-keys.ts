import { type Editor, Extension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';

/** Whether the cursor is in a list inside another one. Further out, a step back would end the list. */
function isInInnerList({ state: { schema, selection } }: Editor): boolean {
  const { $from, $to } = selection;
  const { listItem } = schema.nodes;
  const range = $from.blockRange($to, ({ firstChild }) => firstChild?.type === listItem);
  return range !== null && range.depth > 0 && $from.node(range.depth - 1).type === listItem;
}

function indent(editor: Editor, isBack: boolean): boolean {
  if (!isBack) return editor.commands.sinkListItem('listItem');
  return isInInnerList(editor) && editor.commands.liftListItem('listItem');
}

const changeCell = ({ commands }: Editor, isBack: boolean) =>
  isBack ? commands.goToPreviousCell() : commands.goToNextCell();

const ONLY_HELD = ['Shift', 'Control', 'Alt', 'Meta'];

/**
 * Tab and Shift+Tab in place of the packages' own ones, which add rows to tables and end lists. They go from cell to
 * cell, and lead on at the last one. They indent only for somebody who has done something else in the text since they
 * came, so that nothing changes for those who pass through.
 */
export const TabKeys = Extension.create({
  name: 'tabKeys',
  addProseMirrorPlugins() {
    const { editor } = this;
    let isEdited = false;
    return [
      new Plugin({
        props: {
          handleDOMEvents: {
            mousedown: () => {
              isEdited = true;
            },
            blur: ({ dom }) => {
              // While another window is in front, the text stays the one that is edited.
              isEdited &&= dom.ownerDocument.activeElement === dom;
            },
            keydown: (_, event) => {
              if (event.key !== 'Tab') {
                isEdited ||= !ONLY_HELD.includes(event.key);
                return false;
              }
              if (event.ctrlKey || event.altKey || event.metaKey) return false;
              const isBack = event.shiftKey;
              if ((isEdited && indent(editor, isBack)) || changeCell(editor, isBack)) event.preventDefault();
              return true;
            },
          },
        },
      }),
    ];
  },
});
