import { isValidPhoneNumber } from 'libphonenumber-js/max';
import { type AnyObjectSchema, mixed, object } from 'yup';
import type { PersonField } from '../field-types.ts';
import {
  askWhichNumber,
  findFault,
  joinThousands,
  parseMultiSelectValue,
  splitCurrency,
  toInput,
  toStored,
} from '../field-values.ts';

/** Values of a field's dialog. `values` is used for multiple choices, `value` for everything else. */
export interface PersonFieldForm {
  value: string;
  values: string[];
  /** Currency of an amount. */
  ticker: string;
}

/** The dialog's start values. */
export function toForm(field: PersonField): PersonFieldForm {
  const { type, tickers } = field.validation;
  const { ticker = tickers?.[0] ?? '', amount } = splitCurrency(field.value, tickers);
  return {
    value: type === 'currency' ? amount : toInput(field),
    values: parseMultiSelectValue(field.value),
    ticker,
  };
}

/** The dialog's value as the person stores it. */
export function readForm(
  { validation: { type } }: PersonField,
  { value, values, ticker }: PersonFieldForm,
): string {
  if (type === 'multiSelectPicklist') return JSON.stringify(values);
  if (type !== 'currency') return toStored(type, value);
  const amount = joinThousands(value, ticker);
  return amount && `${ticker} ${amount}`.trim();
}

/** Form rules of a field's dialog. */
export function getFieldValidationSchema(field: PersonField): AnyObjectSchema {
  const { type } = field.validation;
  // Documents were checked when they were chosen.
  if (type === 'file') return object({});
  return object({
    [type === 'multiSelectPicklist' ? 'values' : 'value']: mixed().test(
      'field-rule',
      (_, { parent, createError }) => {
        const isTyped = (type === 'number' || type === 'currency') && parent.value !== toForm(field).value;
        const message =
          (isTyped ? askWhichNumber(parent.value, parent.ticker) : undefined) ??
          findFault(field.validation, readForm(field, parent), isValidPhoneNumber);
        return message === undefined || createError({ message });
      },
    ),
  });
}
