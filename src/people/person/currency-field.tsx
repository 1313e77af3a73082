import { InputAdornment, MenuItem, Stack } from '@mui/material';
import { useWatch } from 'react-hook-form';
import { RHFSelect } from '../../ui/form/rhf-select.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import type { PersonField } from '../field-types.ts';
import { splitCurrency } from '../field-values.ts';
import type { PersonFieldForm } from './field-rules.ts';

const CURRENCY_SYMBOLS = new Map([
  ['USD', '$'],
  ['CAD', 'C$'],
  ['EUR', '€'],
]);

/** Inputs for an amount and its currency. */
export function CurrencyField({ field }: { field: PersonField }) {
  const ticker = useWatch<PersonFieldForm, 'ticker'>({ name: 'ticker' });
  const symbol = CURRENCY_SYMBOLS.get(ticker);
  const { tickers = [] } = field.validation;
  // A stored amount may have a currency that was since removed from the list.
  const offered = new Set([splitCurrency(field.value, tickers).ticker ?? ticker, ...tickers]);
  return (
    <Stack direction="row" sx={{ gap: 1, alignItems: 'flex-start', '& > :last-child': { flexBasis: 150 } }}>
      <RHFTextField
        autoFocus
        name="value"
        label={field.label}
        placeholder={field.prompt}
        slotProps={{
          htmlInput: { inputMode: 'decimal' },
          input: { startAdornment: symbol && <InputAdornment position="start">{symbol}</InputAdornment> },
        }}
      />
      {ticker && (
        <RHFSelect name="ticker" label="Currency">
          {[...offered].map((one) => (
            <MenuItem key={one} value={one}>
              {one}
            </MenuItem>
          ))}
        </RHFSelect>
      )}
    </Stack>
  );
}
