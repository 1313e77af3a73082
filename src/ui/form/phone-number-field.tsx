import type { TextFieldProps } from '@mui/material';
import { AsYouType, type CountryCode, getCountryCallingCode } from 'libphonenumber-js/min';
import { MuiTelInput, type MuiTelInputCountry } from 'mui-tel-input';
import { type ChangeEvent, useRef } from 'react';
import { splitExtension, toInternational, withoutShownDialCode, withTypedPrefix } from '../phone-numbers.ts';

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
  /**
   * Called with the number in international form, an extension after a comma, and the country to which numbers without a
   * dial code belong.
   */
  onChange: (phoneNumber: string, country: string) => void;
  /** Two-letter code of the preselected country. */
  defaultCountry?: string;
  /** Codes of the countries to choose from; by default all. */
  onlyCountries?: string[];
}

/** Field for a phone number, which is formatted while it is typed, with a menu for the country. */
export function PhoneNumberField({ value, onChange, defaultCountry = 'US', onlyCountries, ...props }: Props) {
  const [number, extension] = splitExtension(value);
  const chosenCountry = useRef<string>(undefined);
  /** Country to which numbers without a dial code belong. */
  const country = () => (chosenCountry.current ?? defaultCountry) as CountryCode;
  const dialCode = () => `+${getCountryCallingCode(country())}`;
  const typedExtension = useRef(extension);

  // Completes national numbers, since the field's package takes the first digits of any text for a dial code.
  const completeNational = ({ target, nativeEvent }: ChangeEvent<HTMLInputElement>) => {
    const isRemoval = (nativeEvent as InputEvent).inputType?.startsWith('delete');
    const [text, rest] = splitExtension(target.value);
    // The word before an extension goes with its last digit.
    typedExtension.current = isRemoval && rest === ',' ? '' : rest;
    if (rest) target.value = text;
    // The keyboard's focus puts the cursor behind the number, so a pasted number follows it. The pasted one
    // counts.
    const numbers = target.value.split('+').filter((part) => /\d/.test(part));
    if (numbers.length > 1) {
      // The number before the pasted one; an empty field shows only the dial code.
      const shown = toDigits(number) || toDigits(dialCode());
      const added = numbers.find((part) => toDigits(part) !== shown);
      target.value = `+${added ?? numbers[0]}`;
    }
    if (isRemoval) return;
    const entered = withTypedPrefix(withoutShownDialCode(target.value), country());
    // Sets the value only if it changes, since that moves the cursor.
    if (entered.startsWith('+') && entered === target.value) return;
    if (entered.startsWith('+')) target.value = entered;
    else if (/\d/.test(entered)) target.value = toInternational(entered, country());
    else target.value = dialCode();
  };
  // The package shows digits alone.
  const shown = extension && {
    value: (new AsYouType(country()).input(number) || dialCode()) + extension.replace(',', ' ext. '),
  };
  return (
    <MuiTelInput
      fullWidth
      {...props}
      value={number}
      defaultCountry={defaultCountry as MuiTelInputCountry}
      onlyCountries={onlyCountries as MuiTelInputCountry[]}
      onChange={(text, { numberValue, countryCode, reason }) => {
        if (reason === 'country') chosenCountry.current = countryCode ?? undefined;
        const rest = reason === 'input' ? typedExtension.current : extension;
        onChange((numberValue ?? text) + rest, country());
      }}
      slotProps={{ htmlInput: { onChange: completeNational, ...shown } }}
      getFlagElement={(code) => <span aria-hidden>{flagOf(code)}</span>}
    />
  );
}
