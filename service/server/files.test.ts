import { expect, test } from 'vitest';
import { savedAs } from './files.ts';

test('a name that was cut within a character still names a file', () => {
  expect(savedAs('Plan 🎉'.slice(0, 6))).toBe("attachment; filename*=UTF-8''Plan%20%EF%BF%BD");
});
