import { useState } from 'react';
import { formatPhoneNumber } from '../phone-numbers.ts';
import { PhoneNumberInput, type PhoneNumberInputProps } from './phone-number-input.tsx';
import { getNumberToDial } from './typed-phone-number.ts';

interface Props extends Omit<PhoneNumberInputProps, 'text' | 'country' | 'onChange'> {
  value: string;
  /**
   * Called with the number in international form, an extension after a comma, and the country to which numbers without a
   * dial code belong. While the text is no valid number, it is the text itself.
   */
  onChange: (phoneNumber: string, country: string) => void;
  /** Two-letter code of the country that is chosen at first. */
  defaultCountry?: string;
}

/** Field whose value is a phone number in international form, however it is typed. */
export function PhoneNumberField({ value, onChange, defaultCountry = 'US', ...props }: Props) {
  const [typed, setTyped] = useState({ text: '', number: '', country: defaultCountry });
  return (
    <PhoneNumberInput
      {...props}
      // A value that was not typed here comes from the record, or from a button beside the field.
      text={value === typed.number ? typed.text : formatPhoneNumber(value)}
      country={typed.country}
      onChange={(text, country) => {
        const number = getNumberToDial(text, country) ?? text.trim();
        setTyped({ text, number, country });
        onChange(number, country);
      }}
    />
  );
}
