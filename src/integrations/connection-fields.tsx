import { yupResolver } from '@hookform/resolvers/yup';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { SelectFieldInput } from '../ui/form/select-field-input.tsx';
import type { ConnectionValues } from './connect.ts';
import type { ConnectionField } from './integration-catalog.ts';

function ruleOf({ name, type, label, isOptional, options, missing = 'Required*' }: ConnectionField) {
  // Copied keys often end with a blank that is no part of them; a password may.
  let rule = name === 'password' ? string() : string().trim();
  if (type === 'email') rule = rule.email('Enter a valid email address');
  if (options) rule = rule.oneOf(['', ...options.map(({ value }) => value)]);
  return isOptional ? rule.defined() : rule.label(label).required(missing);
}

/** Form for the values that a connection needs. Its inputs are the `ConnectionFields`. */
export function useConnectionForm(fields: readonly ConnectionField[]) {
  const entries = <Value,>(toValue: (field: ConnectionField) => Value) =>
    Object.fromEntries(fields.map((field) => [field.name, toValue(field)]));
  return useForm<ConnectionValues>({
    resolver: yupResolver(object(entries(ruleOf))),
    defaultValues: entries(({ initial = '' }) => initial),
  });
}

export function ConnectionFields({ fields }: { fields: readonly ConnectionField[] }) {
  return fields.map(({ name, label, type, options, placeholder = `Enter ${label}` }) =>
    options ? (
      <SelectFieldInput
        key={name}
        name={name}
        label={label}
        placeholder={`Select a ${label}`}
        options={options}
      />
    ) : (
      <RHFTextField
        key={name}
        name={name}
        label={label}
        placeholder={placeholder}
        type={type === 'password' ? 'password' : 'text'}
        // Browsers fill in passwords despite "off", but not where a new one is made.
        autoComplete={type === 'password' ? 'new-password' : 'off'}
      />
    ),
  );
}
