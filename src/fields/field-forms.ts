import { type AnyObject, array, type ObjectSchema, object, string } from 'yup';
import { askWhichNumber, readNumber } from '../people/field-values.ts';
import type { SelectOption } from '../ui/select-option.ts';
import type { FieldSuggestion, FieldValue, Money, Salary } from './fields.ts';

/** Values in a field's dialog; the field's type decides which of them exist. */
export interface FieldForm {
  value?: string;
  values?: string[];
  amount?: string;
  currency?: string;
  timeframe?: string;
}

interface FormRules {
  start: FieldForm;
  schema: ObjectSchema<AnyObject>;
  /** Value that the filled form proposes. */
  read: (form: FieldForm) => FieldValue;
}

export const FLAG_OPTIONS = [
  { label: 'Yes', value: 'yes' },
  { label: 'No', value: 'no' },
];

const choicesOf = ({ schema }: FieldSuggestion): SelectOption<string | boolean>[] =>
  schema.options ?? (schema.enum ?? []).map((value) => ({ label: value, value }));

/** Options of a field for inputs, where "yes" and "no" have to be texts too. */
export const optionsOf = (field: FieldSuggestion): SelectOption[] =>
  choicesOf(field).map(({ label, value }) => ({ label, value: String(value) }));

/** Rule for a text that must be a number. An empty one fails only where there is a message for it. */
const aNumber = (name: string, shown: string, emptyMessage?: string) =>
  string().test('number', (text, { createError, parent }) => {
    const number = readNumber(text, parent.currency, shown);
    if (number === null) return emptyMessage === undefined || createError({ message: emptyMessage });
    if (Number.isFinite(number)) return true;
    return createError({ message: askWhichNumber(text, parent.currency) ?? `${name} must be a number` });
  });

/** Rule for a choice from a list. Left empty it fails only beside an amount, which would be lost with it. */
const beside = (name: string, readAmount: (form: FieldForm) => number | null, allowed: string[] = []) =>
  string()
    .oneOf(['', ...allowed])
    .test('beside-amount', `${name} is required`, (choice, { parent }) =>
      Boolean(choice || !readAmount(parent)),
    );

function moneyRules({ type, schema, value, suggested }: FieldSuggestion): FormRules {
  const {
    amount,
    currency = '',
    timeframe = '',
  } = { ...(value as Salary), ...(suggested as Partial<Salary>) };
  const { properties, nullable } = schema;
  const isSalary = type === 'salary';
  const isKnown = typeof amount === 'number';
  const emptyMessage = isKnown ? 'Amount must be a number' : 'Amount is required';
  const shown = isKnown ? String(amount) : '';
  const readAmount = (form: FieldForm) => readNumber(form.amount, form.currency, shown);
  return {
    start: { amount: shown, currency, ...(isSalary && { timeframe }) },
    schema: object({
      amount: aNumber('Amount', shown, nullable ? undefined : emptyMessage),
      currency: beside('Currency', readAmount, properties?.currency.enum),
      ...(isSalary && { timeframe: beside('Time frame', readAmount, properties?.timeframe?.enum) }),
    }),
    read: (form): Money | null => {
      const given = readAmount(form);
      return given
        ? { amount: given, currency: form.currency ?? '', ...(isSalary && { timeframe: form.timeframe }) }
        : null;
    },
  };
}

/** Start values and rules for correcting what is proposed for a field. */
export function rulesFor(field: FieldSuggestion): FormRules {
  const { type, schema, value, suggested } = field;
  const { description: name, nullable = false } = schema;
  const start = suggested ?? value;
  const missing = `${name} is required`;
  const text = typeof start === 'string' || typeof start === 'number' ? String(start) : '';
  const oneOf = (options: { value: string }[]) => {
    const allowed = options.map((option) => option.value);
    return string().test('one-of', (choice, { createError }) => {
      if (!choice) return nullable || createError({ message: missing });
      const message = `${name} must be one of the following values: ${allowed.join(', ')}`;
      return allowed.includes(choice) || createError({ message });
    });
  };
  switch (type) {
    case 'number':
      return {
        start: { value: text },
        schema: object({
          value: aNumber('Value', text, nullable ? undefined : text ? 'Value must be a number' : missing),
        }),
        read: (form) => readNumber(form.value, undefined, text),
      };
    case 'text':
      return {
        start: { value: text },
        schema: object({ value: nullable ? string() : string().required(missing) }),
        read: (form) => form.value || null,
      };
    case 'boolean': {
      // Null is a proposal too: to empty the field.
      const flag = suggested === undefined ? value : suggested;
      return {
        start: { value: typeof flag === 'boolean' ? (flag ? 'yes' : 'no') : '' },
        schema: object({ value: oneOf(FLAG_OPTIONS) }),
        read: (form) => (form.value ? form.value === 'yes' : null),
      };
    }
    case 'select':
      return {
        start: { value: String(start ?? '') },
        schema: object({ value: oneOf(optionsOf(field)) }),
        read: (form) => choicesOf(field).find((choice) => String(choice.value) === form.value)?.value ?? null,
      };
    case 'multi-select':
      return {
        start: { values: Array.isArray(start) ? start : [] },
        schema: object({ values: array(oneOf(optionsOf(field)).defined()).min(nullable ? 0 : 1, missing) }),
        read: (form) => form.values ?? [],
      };
    case 'money':
    case 'salary':
      return moneyRules(field);
  }
}
