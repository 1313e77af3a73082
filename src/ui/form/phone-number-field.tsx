import type { TextFieldProps } from '@mui/material';
import { type CountryCode, getCountryCallingCode } from 'libphonenumber-js/min';
import { MuiTelInput, type MuiTelInputCountry } from 'mui-tel-input';
import type { ChangeEvent } from 'react';
import { toInternational, withoutShownDialCode } from '../phone-numbers.ts';

/** A country's flag as an emoji, so that no picture has to be fetched. */
const flagOf = (country: string) =>
  String.fromCodePoint(...[...country].map((letter) => 0x1f1e6 - 65 + letter.charCodeAt(0)));

const toDigits = (text: string) => text.replace(/\D/g, '');

interface Props
  extends Pick<
    TextFieldProps,
    'id' | 'label' | 'placeholder' | 'inputRef' | 'error' | 'helperText' | 'disabled' | 'autoFocus' | 'sx'
  > {
  value: string;
  /** Called with the number in international form and the chosen country. */
  onChange: (phoneNumber: string, country?: string) => void;
  /** Two-letter code of the preselected country. */
  defaultCountry?: string;
  /** Codes of the countries to choose from; by default all. */
  onlyCountries?: string[];
}

/** Field for a phone number, which is formatted while it is typed, with a menu for the country. */
export function PhoneNumberField({ onChange, defaultCountry = 'US', onlyCountries, ...props }: Props) {
  // Completes national numbers, since the field's package takes the first digits of any text for a dial code.
  const completeNational = ({ target, nativeEvent }: ChangeEvent<HTMLInputElement>) => {
    // The keyboard's focus puts the cursor behind the number, so a pasted number follows it. The pasted one
    // counts.
    const numbers = target.value.split('+').filter((text) => /\d/.test(text));
    if (numbers.length > 1) {
      // The number before the pasted one; an empty field shows only the dial code.
      const shown = toDigits(props.value) || getCountryCallingCode(defaultCountry as CountryCode);
      const added = numbers.find((text) => toDigits(text) !== shown);
      target.value = `+${added ?? numbers[0]}`;
    }
    const isRemoval = (nativeEvent as InputEvent).inputType?.startsWith('delete');
    if (isRemoval) return;
    const entered = withoutShownDialCode(target.value);
    // Sets the value only if it changes, since that moves the cursor.
    if (entered.startsWith('+') && entered === target.value) return;
    if (entered.startsWith('+')) target.value = entered;
    else if (/\d/.test(entered)) target.value = toInternational(entered, defaultCountry);
    else target.value = `+${getCountryCallingCode(defaultCountry as CountryCode)}`;
  };
  return (
    <MuiTelInput
      fullWidth
      {...props}
      defaultCountry={defaultCountry as MuiTelInputCountry}
      onlyCountries={onlyCountries as MuiTelInputCountry[]}
      onChange={(text, { numberValue, countryCode }) =>
        onChange(numberValue ?? text, countryCode ?? undefined)
      }
      slotProps={{ htmlInput: { onChange: completeNational } }}
      getFlagElement={(country) => <span aria-hidden>{flagOf(country)}</span>}
    />
  );
}
