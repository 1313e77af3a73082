import type { TextFieldProps } from '@mui/material';
import { type CountryCode, getCountryCallingCode } from 'libphonenumber-js/min';
import { MuiTelInput, type MuiTelInputCountry } from 'mui-tel-input';
import type { ChangeEvent } from 'react';
import { toInternational, withoutShownDialCode } from '../phone-numbers.ts';

/** A country's flag as the text that systems draw as one, so that no picture has to be fetched. */
const flagOf = (country: string) =>
  String.fromCodePoint(...[...country].map((letter) => 0x1f1e6 - 65 + letter.charCodeAt(0)));

const toDigits = (text: string) => text.replace(/\D/g, '');

interface Props
  extends Pick<
    TextFieldProps,
    'id' | 'label' | 'placeholder' | 'inputRef' | 'error' | 'helperText' | 'disabled' | 'autoFocus' | 'sx'
  > {
  value: string;
  /** Receives the number in international form, and the country that is chosen beside it. */
  onChange: (phoneNumber: string, country?: string) => void;
  /** The two-letter code of the country that is chosen at first. */
  defaultCountry?: string;
  /** The codes of those that can be chosen; all unless told. */
  onlyCountries?: string[];
}

/** Formats a phone number while it is typed, with its country beside it. */
export function PhoneNumberField({ onChange, defaultCountry = 'US', onlyCountries, ...props }: Props) {
  // The field takes the first digits of whatever is typed or pasted for a dial code.
  const completeNational = ({ target, nativeEvent }: ChangeEvent<HTMLInputElement>) => {
    // With the keyboard one enters behind the number. Another one that is pasted there takes its place.
    const numbers = target.value.split('+').filter((text) => /\d/.test(text));
    if (numbers.length > 1) {
      // An empty field shows a dial code.
      const shown = toDigits(props.value) || getCountryCallingCode(defaultCountry as CountryCode);
      const added = numbers.find((text) => toDigits(text) !== shown);
      target.value = `+${added ?? numbers[0]}`;
    }
    const isRemoval = (nativeEvent as InputEvent).inputType?.startsWith('delete');
    if (isRemoval) return;
    const entered = withoutShownDialCode(target.value);
    // Setting a value moves the cursor.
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
