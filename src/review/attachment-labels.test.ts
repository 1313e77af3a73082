import { expect, test } from 'vitest';
import { getDocumentExtension, withoutExtension } from './attachment-labels.ts';

test.each([
  ['resume.final.pdf', 'application/pdf', 'resume.final', 'PDF'],
  ['photo.png', 'image/png', 'photo', 'PNG'],
  ['.pdf', 'application/pdf', '', 'PDF'],
  ['notes', '', 'notes', 'FILE'],
  ['slides.ppt', 'application/vnd.ms-powerpoint', 'slides', 'VND.MS-POWERPOINT'],
])('%s of type "%s" is listed as "%s", %s', (filename, filetype, name, label) => {
  expect([withoutExtension(filename), getDocumentExtension(filetype)]).toEqual([name, label]);
});
