import { InputAdornment, MenuItem, Stack, TextField } from '@mui/material';
import { useState } from 'react';
import { useBoundField } from '../../ui/form/bound-field.ts';
import { splitCurrency } from '../field-values.ts';

const CURRENCY_SYMBOLS = new Map([
  ['USD', '$'],
  ['CAD', 'C$'],
  ['EUR', '€'],
]);

interface Props {
  name: string;
  label: string;
  placeholder: string;
  tickers: string[];
}

/** Field for an amount and its currency, which the form holds as one text. */
export function CurrencyField({ name, label, placeholder, tickers }: Props) {
  const { field, isInvalid, message } = useBoundField(name);
  const [chosen, setChosen] = useState(() => splitCurrency(field.value).ticker ?? tickers[0] ?? '');
  const { ticker = chosen, amount } = splitCurrency(field.value);
  const symbol = CURRENCY_SYMBOLS.get(ticker);
  const write = (newTicker: string, newAmount: string) =>
    field.onChange(newAmount ? `${newTicker} ${newAmount}` : '');
  // A stored amount may have a currency that was since removed from the list.
  const offered = tickers.includes(ticker) ? tickers : [ticker, ...tickers];
  return (
    <Stack direction="row" sx={{ gap: 1, alignItems: 'flex-start' }}>
      <TextField
        fullWidth
        autoFocus
        label={label}
        placeholder={placeholder}
        value={amount}
        onChange={(event) => write(ticker, event.target.value)}
        onBlur={field.onBlur}
        inputRef={field.ref}
        error={isInvalid}
        helperText={message}
        slotProps={{
          htmlInput: { inputMode: 'decimal' },
          input: {
            startAdornment: symbol && <InputAdornment position="start">{symbol}</InputAdornment>,
          },
        }}
      />
      {ticker && (
        <TextField
          select
          label="Currency"
          value={ticker}
          onChange={(event) => {
            setChosen(event.target.value);
            write(event.target.value, amount);
          }}
          sx={{ minWidth: 110, flexShrink: 0 }}
        >
          {offered.map((one) => (
            <MenuItem key={one} value={one}>
              {one}
            </MenuItem>
          ))}
        </TextField>
      )}
    </Stack>
  );
}
