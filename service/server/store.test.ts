import { expect, test } from 'vitest';
import { kind } from './store.ts';

test('two kinds of record never share a name', () => {
  kind('test-records');
  expect(() => kind('test-records')).toThrow('test-records');
});
