import { Button, MenuItem } from '@mui/material';
import { type CountryCode, getCountries, getCountryCallingCode } from 'libphonenumber-js/max';
import { useState } from 'react';
import { AppIcon } from '../app-icon.tsx';
import { SearchPopover } from '../menus/search-popover.tsx';
import { containsText } from '../text.ts';

const names = new Intl.DisplayNames('en', { type: 'region' });

const COUNTRIES = getCountries()
  .map((code) => ({ code: code as string, name: names.of(code) ?? code, dialCode: dialCodeOf(code) }))
  .sort((a, b) => a.name.localeCompare(b.name));

export function dialCodeOf(country: string): string {
  return `+${getCountryCallingCode(country as CountryCode)}`;
}

interface Props {
  /** Code of the number's country, as far as the number tells it. */
  country?: string;
  /** Whether the number itself has no dial code, so that the country's counts. */
  showsDialCode: boolean;
  onChoose: (country: string) => void;
  /** Codes of the countries to choose from; by default all. */
  onlyCountries?: string[];
  disabled?: boolean;
}

/** Button that shows a phone number's country and opens a menu of all countries. */
export function PhoneCountryMenu({ country, showsDialCode, onChoose, onlyCountries, disabled }: Props) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [text, setText] = useState('');
  const offered = COUNTRIES.filter(
    ({ code, name, dialCode }) =>
      (onlyCountries?.includes(code) ?? true) && containsText(`${name} ${dialCode}`, text),
  );
  const close = () => {
    setAnchor(null);
    setText('');
  };
  return (
    <>
      <Button
        size="small"
        color="grey"
        aria-label={`Country: ${country ? names.of(country) : 'unknown'}`}
        aria-haspopup="menu"
        disabled={disabled}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
        sx={{ minWidth: 0, px: 0.5, my: '-5px', gap: 0.5, flexShrink: 0 }}
      >
        {country ?? <AppIcon icon="mdi:earth" fontSize="small" />}
        {country && showsDialCode && ` ${dialCodeOf(country)}`}
        <AppIcon icon="mdi:chevron-down" fontSize="xsmall" />
      </Button>
      <SearchPopover anchorEl={anchor} onClose={close} search={[text, setText]} label="Countries" width={300}>
        {offered.map(({ code, name, dialCode }) => (
          <MenuItem
            key={code}
            selected={code === country}
            onClick={() => {
              onChoose(code);
              close();
            }}
            sx={{ whiteSpace: 'normal' }}
          >
            {name} {dialCode}
          </MenuItem>
        ))}
      </SearchPopover>
    </>
  );
}
