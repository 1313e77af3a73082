import type { JSONContent } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';

export function nodeToJSONContent(node: Node): JSONContent {
  return node.toJSON();
}

const isList = (node: JSONContent) => node.type === 'bulletList' || node.type === 'orderedList';

/** List items bring their own line feed, table rows stand below each other, other blocks get an empty line. */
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

/** A document, or a part of one, as plain text. */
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
    case 'table':
    case 'blockquote':
      return renderBlocks(content);
    case 'tableRow':
      return content.map((cell) => renderBlocks(cell.content ?? []).replace(/\s*\n\s*/g, ' ')).join('\t');
    default:
      return content.map(renderJSONContent).join('');
  }
}
