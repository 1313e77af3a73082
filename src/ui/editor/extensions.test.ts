// @vitest-environment happy-dom
import { createDocument, getSchema } from '@tiptap/core';
import { expect, it } from 'vitest';
import { makeExtensions } from './extensions.ts';

it('gives cells the widths of their columns', () => {
  const columns = '<colgroup><col width="120"><col><col width="90"></colgroup>';
  const row = '<tr><th>a</th><td>b</td><td colwidth="70">c</td></tr>';
  const widths: unknown[] = [];
  const doc = createDocument(`<table>${columns}<tbody>${row}</tbody></table>`, getSchema(makeExtensions({})));
  doc.descendants(({ attrs, type }) => {
    if (type.name !== 'tableRow' && 'colwidth' in attrs) widths.push(attrs.colwidth);
  });
  expect(widths).toEqual([[120], null, [70]]);
});
