import { expect, test } from 'vitest';
import { readFileName } from './documents.ts';

test.each([
  ["attachment; filename*=UTF-8''Offer%20%E2%80%93%20%C5%81ukasz.pdf", 'Offer – Łukasz.pdf'],
  ['attachment; filename="Offer.pdf"; filename*=UTF-8\'\'O%27Brien.pdf', "O'Brien.pdf"],
  ['attachment; filename="Offer 1.pdf"', 'Offer 1.pdf'],
  ['attachment;filename=Offer.pdf', 'Offer.pdf'],
  ['inline', ''],
  [undefined, ''],
])('%s names %s', (header, name) => expect(readFileName(header)).toBe(name));
