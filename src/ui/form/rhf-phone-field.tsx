import { type ComponentProps, useId } from 'react';
import { useBoundField } from './bound-field.ts';
import { StyledInputLabel } from './field-styles.tsx';
import { PhoneNumberField } from './phone-number-field.tsx';

type Props = Omit<
  ComponentProps<typeof PhoneNumberField>,
  'value' | 'onChange' | 'inputRef' | 'error' | 'helperText'
> & {
  name: string;
};

export function RHFPhoneField({ name, label, ...props }: Props) {
  const { field, isInvalid, message } = useBoundField(name);
  const id = useId();
  return (
    <div>
      <StyledInputLabel htmlFor={id}>{label}</StyledInputLabel>
      <PhoneNumberField
        id={id}
        placeholder="Enter phone number"
        {...props}
        inputRef={field.ref}
        value={field.value}
        onChange={field.onChange}
        error={isInvalid}
        helperText={message}
      />
    </div>
  );
}
