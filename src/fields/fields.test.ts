// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useFieldChoices } from './field-choices.ts';
import { type FieldForm, rulesFor } from './field-forms.ts';
import type { FieldSuggestion, FieldValue } from './fields.ts';
import { formatValue } from './format-value.ts';

const options = [
  { label: 'Python', value: 'py' },
  { label: 'Java', value: 'java' },
  { label: 'Any', value: true },
];
const properties = { currency: { enum: ['EUR', 'USD'] }, timeframe: { enum: ['yearly'] } };
const field = (type: string, more: Partial<FieldSuggestion> = {}, nullable = true): FieldSuggestion => ({
  id: 'a',
  type: type as FieldSuggestion['type'],
  schema: { description: 'Pay', nullable, options, properties },
  ...more,
});

test.each<[string, FieldValue | undefined, string]>([
  ['text', 'a', 'a'],
  ['text', undefined, '—'],
  ['number', 1500, '1500'],
  ['number', '1500', '—'],
  ['boolean', false, 'No'],
  ['select', 'py', 'Python'],
  ['select', 'other', 'other'],
  ['select', true, 'Yes'],
  ['multi-select', ['java', 'py'], 'Java, Python'],
  ['multi-select', [], '—'],
  ['money', { amount: 1500, currency: 'EUR' }, '1500 EUR'],
  ['money', { amount: 0, currency: 'EUR' }, '—'],
  ['salary', { amount: 1500, currency: 'EUR', timeframe: 'yearly' }, '1500'],
])('shows a %s %j as %s', (type, value, text) => expect(formatValue(field(type), value, '—')).toBe(text));

const wrong = async (asked: FieldSuggestion, form: FieldForm) => {
  const { schema, start } = rulesFor(asked);
  return schema.validate({ ...start, ...form }).then(
    () => undefined,
    (error: Error) => error.message,
  );
};

test.each<[string, FieldForm, FieldValue]>([
  ['number', { value: '1 500' }, 1500],
  ['number', { value: '' }, null],
  ['text', { value: '' }, null],
  ['boolean', { value: 'no' }, false],
  ['boolean', { value: '' }, null],
  ['select', { value: 'py' }, 'py'],
  ['select', { value: 'true' }, true],
  ['select', { value: '' }, null],
  ['multi-select', { values: [] }, []],
  ['money', { amount: '12.5', currency: 'EUR' }, { amount: 12.5, currency: 'EUR' }],
  ['money', { amount: '€180,000', currency: 'EUR' }, { amount: 180000, currency: 'EUR' }],
  // Nobody has typed it, so that its dot is a decimal point.
  ['money', { amount: '32.125', currency: 'USD' }, { amount: 32.125, currency: 'USD' }],
  ['money', { amount: '', currency: 'EUR' }, null],
  [
    'salary',
    { amount: '1', currency: 'USD', timeframe: 'yearly' },
    { amount: 1, currency: 'USD', timeframe: 'yearly' },
  ],
])('reads a %s from %j', async (type, form, value) => {
  const asked = field(type, { value: type === 'money' ? { amount: 32.125, currency: 'EUR' } : 'x' });
  expect(await wrong(asked, form)).toBeUndefined();
  expect(rulesFor(asked).read(form)).toEqual(value);
});

test.each<[string, FieldForm, string, boolean?]>([
  ['number', { value: '12a' }, 'Value must be a number'],
  ['number', { value: '' }, 'Pay is required', false],
  ['text', { value: '' }, 'Pay is required', false],
  ['boolean', {}, 'Pay is required', false],
  ['select', { value: 'other' }, 'Pay must be one of the following values: py, java, true'],
  ['select', {}, 'Pay is required', false],
  ['multi-select', { values: [] }, 'Pay is required', false],
  ['money', { amount: 'a' }, 'Amount must be a number'],
  ['money', { amount: '1,5' }, 'Amount must be a number'],
  ['money', { amount: '€180.000' }, 'Enter 180,000 or 180'],
  ['money', { amount: '£55,000', currency: 'USD' }, 'Enter the amount in USD, without “£”'],
  ['money', {}, 'Amount is required', false],
  // The amount would be lost with the missing choice.
  ['money', { amount: '5' }, 'Currency is required'],
  ['salary', { amount: '5', currency: 'USD' }, 'Time frame is required'],
])('refuses a %s %j: %s', async (type, form, message, nullable = true) => {
  expect(await wrong(field(type, {}, nullable), form)).toBe(message);
});

test('keeps corrections and ticks when the list is read again, until they are saved', () => {
  const list = (...values: FieldValue[]) =>
    values.map((suggested, index) => ({ ...field('text'), id: 'abc'[index]!, suggested }));
  const { result, rerender } = renderHook(
    (proposals: FieldSuggestion[]) => useFieldChoices(proposals, 'record'),
    { initialProps: list('1', '2', 0) },
  );
  const choices = () => result.current;
  expect([...choices().ticked]).toEqual(['a', 'b']);
  act(() => choices().correct('a', 'one'));
  act(() => choices().correct('c', 'three'));
  act(() => choices().toggle('b'));
  rerender(list('1', '2', 0));
  expect([...choices().ticked]).toEqual(['a']);
  expect(choices().fields.map(({ suggested }) => suggested)).toEqual(['one', '2', 'three']);

  act(() => choices().settle([{ ...field('text'), value: 'one' }]));
  rerender(list(null, '2', 0));
  expect([...choices().ticked]).toEqual(['b']);
  expect(choices().fields.map(({ suggested }) => suggested)).toEqual([null, '2', 'three']);
});
