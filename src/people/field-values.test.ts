import { isValidPhoneNumber } from 'libphonenumber-js/max';
import { expect, test } from 'vitest';
import { createFieldValidation, type FieldType, keepStoredOptions } from './field-types.ts';
import { findFault, splitCurrency, toStored } from './field-values.ts';

test('a value is kept only within its rule', () => {
  const cases: [type: FieldType, typed: string, fault?: string][] = [
    ['text', 'x'.repeat(101), 'Maximum 100 characters'],
    ['text', ''],
    ['multiText', '   '],
    ['multiText', 'a b c d e f g h i j k', 'Maximum 10 words allowed'],
    ['number', '999999'],
    ['number', '1000000', 'Enter 999999 or less'],
    ['number', '-1', 'Enter 0 or more'],
    ['number', '', 'Enter a number'],
    ['number', ' ', 'Enter a number'],
    ['boolean', '', 'Please select an option'],
    ['date', '', 'Choose a date'],
    ['picklist', '', 'Select at least one option'],
    ['multiSelectPicklist', '[]', 'Select at least one option'],
    ['multiSelectPicklist', '[{"a":1}]', 'Select at least one option'],
    ['phoneNumber', '', 'Phone number is required'],
    ['phoneNumber', '+1202', 'The phone number you entered is invalid'],
    ['currency', ''],
  ];
  const faultOf = (type: FieldType, nullable: boolean, typed: string) =>
    findFault(createFieldValidation(type, nullable), toStored(type, typed), isValidPhoneNumber);
  for (const [type, typed, fault] of cases)
    expect(faultOf(type, true, typed), `${type} ${typed}`).toBe(fault);
  for (const type of ['text', 'multiText', 'currency'] as const) {
    expect(faultOf(type, false, ' '), type).toBe('This field requires a value');
  }
});

test('an edited dropdown keeps what is stored for the labels that stay, and never gives it another label', () => {
  const before = {
    ...createFieldValidation('picklist', true),
    options: [
      { key: 'a', label: 'One Month', value: 'full_time' },
      { key: 'b', label: 'Gone', value: 'x' },
    ],
  };
  const edited = createFieldValidation('picklist', true, 'Full Time\n\n  One Month ');
  expect(keepStoredOptions(edited, before).options).toEqual([
    { key: 'option-0', label: 'Full Time', value: 'full_time_0' },
    { key: 'option-1', label: 'One Month', value: 'full_time' },
  ]);
});

test('an amount stands behind the last blank', () => {
  expect(splitCurrency('PREFER NOT TO SAY 100')).toEqual({ ticker: 'PREFER NOT TO SAY', amount: '100' });
  expect(splitCurrency('')).toEqual({ amount: '' });
});
