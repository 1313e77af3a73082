import type { JSONContent } from '@tiptap/core';
import type { Node, ResolvedPos, Slice } from '@tiptap/pm/model';

function nodeToJSONContent(node: Node): JSONContent {
  return node.toJSON();
}

const isList = (node: JSONContent) => node.type === 'bulletList' || node.type === 'orderedList';

/** Line breaks before a block. List items have their own, table rows get one, other blocks two. */
function gapBefore(node: JSONContent): string {
  if (isList(node)) return '';
  return node.type === 'tableRow' ? '\n' : '\n\n';
}

function renderBlocks(nodes: JSONContent[]): string {
  return nodes.map((node, index) => (index > 0 ? gapBefore(node) : '') + renderJSONContent(node)).join('');
}

function renderListItem({ content = [] }: JSONContent, marker: string, nextMarker: string): string {
  const parts = content.map((child, index) => {
    if (isList(child)) return renderJSONContent(child);
    return (index === 0 ? marker : nextMarker) + renderJSONContent(child);
  });
  return `\n${parts.join('')}`;
}

/** Converts a document, or a part of one, to plain text. */
export function renderJSONContent(node: JSONContent): string {
  const { type, text = '', attrs, content = [] } = node;
  switch (type) {
    case 'text':
      return text;
    case 'hardBreak':
      return '\n';
    case 'doc':
      return renderBlocks(content).trim();
    case 'bulletList':
      return content.map((item) => renderListItem(item, '• ', '• ')).join('');
    case 'orderedList': {
      const first = Number(attrs?.start ?? 1);
      return content.map((item, index) => renderListItem(item, `${first + index}. `, '\n')).join('');
    }
    case 'tableRow':
      return content.map((cell) => renderJSONContent(cell).replace(/\s*\n\s*/g, ' ')).join('\t');
    case 'table':
    case 'tableCell':
    case 'tableHeader':
    case 'listItem':
    case 'blockquote':
      return renderBlocks(content);
    default:
      return content.map(renderJSONContent).join('');
  }
}

/**
 * Converts a selection that begins at `$from` to plain text. Within one list item it is only the selected words;
 * several items keep their numbers from the document.
 */
export function renderSelection({ content, openStart, openEnd }: Slice, $from: ResolvedPos): string {
  let parent: JSONContent = { type: 'doc', content: content.content.map(nodeToJSONContent) };
  let innermost = parent;
  // Descends through the blocks that the selection cuts, to the place where it begins.
  for (let depth = 1; depth <= openStart; depth++) {
    const { content: [child = {}, ...others] = [] } = parent;
    if (child.type === 'orderedList') {
      child.attrs = { ...child.attrs, start: Number(child.attrs?.start ?? 1) + $from.index(depth) };
    }
    const holdsAll = innermost === parent && others.length === 0 && depth <= openEnd;
    if (holdsAll) innermost = child;
    parent = child;
  }
  return renderJSONContent({ type: 'doc', content: [innermost] });
}
