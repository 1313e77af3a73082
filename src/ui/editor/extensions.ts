import type { AnyExtension } from '@tiptap/core';
import { TableKit } from '@tiptap/extension-table';
import { CharacterCount, Placeholder } from '@tiptap/extensions';
import { StarterKit } from '@tiptap/starter-kit';

interface EditorSettings {
  charLimit?: number;
  placeholder?: string;
}

/** Holds back typing and pasting beyond the limit. What the owner puts in stays whole, however long it is. */
const CharacterLimit = CharacterCount.extend({
  addProseMirrorPlugins() {
    const plugins = this.parent?.() ?? [];
    for (const { spec } of plugins) {
      const withinLimit = spec.filterTransaction;
      spec.filterTransaction = (transaction, state) =>
        transaction.getMeta('preventUpdate') === true ||
        withinLimit?.call(plugins[0]!, transaction, state) !== false;
    }
    return plugins;
  },
});

export function makeExtensions({ charLimit, placeholder }: EditorSettings): AnyExtension[] {
  return [
    StarterKit.configure({
      codeBlock: false,
      // It would change a document that is only looked at.
      trailingNode: false,
      link: { openOnClick: false, autolink: false },
    }),
    TableKit.configure({ table: { resizable: true } }),
    ...(charLimit ? [CharacterLimit.configure({ limit: charLimit, autoTrim: false })] : []),
    ...(placeholder ? [Placeholder.configure({ placeholder })] : []),
  ];
}
