import { isValidPhoneNumber } from 'libphonenumber-js/max';
import { type AnyObjectSchema, mixed, object } from 'yup';
import type { PersonField } from '../field-types.ts';
import { findFault, toStored } from '../field-values.ts';

/** Values of a field's dialog. `values` is used for multiple choices, `value` for everything else. */
export interface FieldForm {
  value: string;
  values: string[];
}

/** The dialog's value as the person stores it. */
export const readForm = ({ validation: { type } }: PersonField, { value, values }: FieldForm): string =>
  type === 'multiSelectPicklist' ? JSON.stringify(values) : toStored(type, value);

/** Form rules of a field's dialog. */
export function getFieldValidationSchema(field: PersonField): AnyObjectSchema {
  const { type } = field.validation;
  // Documents were checked when they were chosen.
  if (type === 'file') return object({});
  return object({
    [type === 'multiSelectPicklist' ? 'values' : 'value']: mixed().test(
      'field-rule',
      (_, { parent, createError }) => {
        const message = findFault(field.validation, readForm(field, parent), isValidPhoneNumber);
        return message === undefined || createError({ message });
      },
    ),
  });
}
