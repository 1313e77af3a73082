import { TextField, type TextFieldProps } from '@mui/material';
import { dialCodeOf, PhoneCountryMenu } from './phone-country-menu.tsx';
import { groupDigits, readTyped } from './typed-phone-number.ts';

export interface PhoneNumberInputProps
  extends Pick<
    TextFieldProps,
    'id' | 'label' | 'placeholder' | 'inputRef' | 'error' | 'helperText' | 'disabled' | 'autoFocus' | 'sx'
  > {
  /** The number as it is typed. */
  text: string;
  /** Two-letter code of the country to which a number without a dial code belongs. */
  country: string;
  onChange: (text: string, country: string) => void;
  /** Codes of the countries to choose from; by default all. */
  onlyCountries?: string[];
}

function groupKeepingCursor(input: HTMLInputElement, country: string): void {
  const grouped = groupDigits(input.value, country);
  if (grouped === input.value) return;
  const before = input.value.slice(0, input.selectionEnd ?? undefined).replace(/[^\d+]/g, '').length;
  const cursor = new RegExp(`^([^\\d+]*[\\d+]){${before}}`).exec(grouped)?.[0].length ?? grouped.length;
  input.value = grouped;
  input.setSelectionRange(cursor, cursor);
}

/** Input for a phone number as people write it, with a menu for the country. It only groups the digits. */
export function PhoneNumberInput({
  text,
  country,
  onChange,
  onlyCountries,
  disabled,
  ...props
}: PhoneNumberInputProps) {
  const typed = readTyped(text, country);
  const isInternational = typed.isInternational();
  const isOfCountry = !isInternational || `+${typed.getCallingCode()}` === dialCodeOf(country);
  return (
    <TextField
      fullWidth
      {...props}
      type="tel"
      disabled={disabled}
      value={text}
      onChange={({ target, nativeEvent }) => {
        // What is being deleted isn't grouped anew, since that would put a deleted blank back.
        const isWritten = (nativeEvent as InputEvent).inputType?.startsWith('insert');
        if (isWritten) groupKeepingCursor(target as HTMLInputElement, country);
        onChange(target.value, country);
      }}
      onPaste={(event) => {
        // A number with its dial code is a whole one, and takes the place of what stood there.
        const pasted = event.clipboardData.getData('text').trim();
        if (!/^(tel:)?\+/.test(pasted)) return;
        event.preventDefault();
        onChange(groupDigits(pasted.replace('tel:', ''), country), country);
      }}
      slotProps={{
        input: {
          startAdornment: (
            <PhoneCountryMenu
              country={typed.getCountry() ?? (isOfCountry ? country : undefined)}
              showsDialCode={!isInternational}
              onChoose={(chosen) => {
                const national = isInternational ? (typed.getNumber()?.nationalNumber ?? '') : text;
                onChange(groupDigits(national, chosen), chosen);
              }}
              onlyCountries={onlyCountries}
              disabled={disabled}
            />
          ),
        },
      }}
    />
  );
}
