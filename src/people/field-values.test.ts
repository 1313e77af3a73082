/*
 * Checks the way of a field's value from typed text to stored text and back, and what an edited
 * dropdown keeps. Most fields are built with createFieldValidation, so the expected messages carry
 * its default limits and change with them. The tests share no state.
 */
import { isValidPhoneNumber } from 'libphonenumber-js/max';
import { expect, test } from 'vitest';
import { createFieldValidation, type FieldType, keepStoredOptions, newField } from './field-types.ts';
import { findFault, toStored } from './field-values.ts';
import { getFieldValidationSchema, readForm, toForm } from './person/field-rules.ts';

test('a value is kept only within its rule', () => {
  // A case without a third entry expects no fault. "999 999" is stored as "999999", just the
  // maximum, while an empty number stays empty instead of becoming 0 and is therefore refused.
  const cases: [type: FieldType, typed: string, fault?: string][] = [
    ['text', 'x'.repeat(101), 'Maximum 100 characters'],
    ['text', ''],
    ['multiText', '   '],
    ['multiText', 'a b c d e f g h i j k', 'Maximum 10 words allowed'],
    ['number', '999 999'],
    ['number', '1000000', 'Enter 999999 or less'],
    ['number', '-1', 'Enter 0 or more'],
    ['number', '1.200.000', 'Enter a number'],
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
  // Rules see the stored form: three blanks in a multiText become "[]", which passes as an empty
  // list, and the eleven letters become eleven words.
  const faultOf = (type: FieldType, nullable: boolean, typed: string) =>
    findFault(createFieldValidation(type, nullable), toStored(type, typed), isValidPhoneNumber);
  for (const [type, typed, fault] of cases)
    expect(faultOf(type, true, typed), `${type} ${typed}`).toBe(fault);
  // Of the types in the cases above, only these three look at nullable; the others refuse an empty
  // value either way.
  for (const type of ['text', 'multiText', 'currency'] as const) {
    expect(faultOf(type, false, ''), type).toBe('This field requires a value');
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
  // Parsing drops the blank line, trims the labels and gives the values "full_time" and
  // "one_month". One Month then takes back its stored "full_time", so Full Time has to move aside
  // and gets its index appended.
  const edited = createFieldValidation('picklist', true, 'Full Time\n\n  One Month ');
  expect(keepStoredOptions(edited, before).options).toEqual([
    { key: 'option-0', label: 'Full Time', value: 'full_time_0' },
    { key: 'option-1', label: 'One Month', value: 'full_time' },
  ]);
});

test('a number that could be two is asked about, and never guessed', () => {
  const faultOf = (type: FieldType, value: string, stored = '', ticker = '') => {
    const validation = createFieldValidation(type, true);
    const field = { ...newField({ key: 'pay', label: 'Pay', prompt: '', validation }), value: stored };
    const form = toForm(field);
    try {
      getFieldValidationSchema(field).validateSync({ ...form, value, ticker: ticker || form.ticker });
    } catch (error) {
      return (error as Error).message;
    }
  };
  for (const type of ['number', 'currency'] as const) {
    // Number reads "180.000" as 180, so both readings are offered. "3.875" gets a zero appended,
    // since a fourth decimal settles it, and two dots leave only the reading in thousands.
    expect(faultOf(type, '180.000'), type).toBe('Enter 180,000 or 180');
    expect(faultOf(type, '3.875'), type).toBe('Enter 3,875 or 3.8750');
    expect(faultOf(type, '$1.200.000'), type).toBe('Enter 1,200,000');
    for (const sure of ['3.8750', '0.125', '1234.567', '12.5', 'US$ 1,200.50'])
      expect(faultOf(type, sure), `${type} ${sure}`).toBeUndefined();
  }
  // What stood there before was typed by nobody.
  expect(faultOf('number', '32.125', '32.125')).toBeUndefined();
  // The text is compared with the amount shown, without its currency code, so changing it to
  // 33.125 brings the question back.
  expect(faultOf('currency', '32.125', 'USD 32.125')).toBeUndefined();
  expect(faultOf('currency', '33.125', 'USD 32.125')).toBe('Enter 33,125 or 33.1250');
  // Each row holds a currency, the signs it accepts and those it refuses. "C$" suits CAD because
  // "$" is its narrow symbol and "C" begins its code; POUND is no currency known to Intl, so it
  // takes any sign.
  const signs = [
    ['USD', '$ us$', '£ C$ €'],
    ['GBP', '£', '$ €'],
    ['CAD', '$ C$ CA$', 'A$ US$'],
    ['BRL', 'R$', '€'],
    ['POUND', '£ $', undefined],
  ] as const;
  for (const [ticker, own, others] of signs) {
    for (const sign of own.split(' '))
      expect(faultOf('currency', `${sign}55,000`, '', ticker), sign).toBeUndefined();
    for (const sign of others?.split(' ') ?? [])
      expect(faultOf('currency', `${sign}55,000`, '', ticker)).toBe(
        `Enter the amount in ${ticker}, without “${sign}”`,
      );
  }
});

test('an amount and its currency stay apart', () => {
  const salary = (value: string) => ({
    ...newField({
      key: 'salary',
      label: 'Salary',
      prompt: '',
      validation: createFieldValidation('currency', true),
    }),
    value,
  });
  const type = (typed: string) => readForm(salary(''), { ...toForm(salary('')), value: typed });
  // The last text holds a narrow no-break space, which \s matches too.
  for (const typed of ['180000', '180 000', ' 180,000 ', '180\u202f000'])
    expect(type(typed)).toBe('USD 180000');
  expect(type('$180,000')).toBe('USD 180000');
  expect(type(' ')).toBe('');
  // "USD" is a known ticker, so the cut comes right after it and "180 000" stays whole. Unknown
  // currencies are cut at the last blank, which keeps the blanks within their names.
  const cases: [stored: string, ticker: string, amount: string][] = [
    ['', 'USD', ''],
    ['USD 180 000', 'USD', '180000'],
    ['EUR 200', 'EUR', '200'],
    ['PREFER NOT TO SAY 100', 'PREFER NOT TO SAY', '100'],
  ];
  for (const [stored, ticker, value] of cases)
    expect(toForm(salary(stored))).toMatchObject({ ticker, value });
});
