import { isValidPhoneNumber } from 'libphonenumber-js/min';
import { type AnyObjectSchema, mixed, object } from 'yup';
import type { PersonField } from '../field-types.ts';
import { findFault, toStored } from '../field-values.ts';

/** What the inputs of a field's dialog hold; several choices stand apart. */
export interface FieldForm {
  value: string;
  values: string[];
}

/** What the form holds, as the person keeps it. */
export const readForm = ({ validation: { type } }: PersonField, { value, values }: FieldForm): string =>
  type === 'multiSelectPicklist' ? JSON.stringify(values) : toStored(type, value);

/** The rules of a person's value of the field. */
export function getFieldValidationSchema(field: PersonField): AnyObjectSchema {
  const { type } = field.validation;
  // A document has been checked when it was chosen.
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
