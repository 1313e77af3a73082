import { Box, InputBase, type InputBaseProps } from '@mui/material';
import { AppIcon } from '../app-icon.tsx';
import { BouncingDots } from '../bouncing-dots.tsx';

interface Props extends Pick<InputBaseProps, 'placeholder' | 'onFocus' | 'onBlur' | 'onClick' | 'onKeyDown'> {
  'aria-label': string;
  value: string;
  onChange: (text: string) => void;
  /** Whether the results are being read. */
  isLoading?: boolean;
  /** Width in wide windows; `focusedWidth` applies while the field has the focus. */
  width: number;
  focusedWidth?: number;
}

/** Search field with the height of the filter pills beside it. */
export function SearchField({
  'aria-label': label,
  value,
  onChange,
  isLoading = false,
  width,
  focusedWidth = width,
  ...props
}: Props) {
  return (
    <InputBase
      {...props}
      value={value}
      onChange={(event) => onChange(event.target.value)}
      inputProps={{ 'aria-label': label, type: 'search', maxLength: 255 }}
      endAdornment={
        <>
          {isLoading && value && <BouncingDots />}
          <Box
            sx={{
              display: 'grid',
              placeItems: 'center',
              flexShrink: 0,
              ml: 0.5,
              width: 34,
              height: 26,
              borderRadius: 100,
              color: value ? 'primary.contrastText' : 'text.secondary',
              bgcolor: value ? 'primary.main' : undefined,
            }}
          >
            <AppIcon icon="mdi:magnify" fontSize="small" />
          </Box>
        </>
      }
      sx={{
        height: 28,
        width: { xs: '100%', md: width },
        pl: 1.5,
        flexShrink: { xs: 1, md: 0 },
        typography: 'body2',
        border: 1,
        borderColor: 'greyBase.90',
        borderRadius: 100,
        bgcolor: 'background.paper',
        overflow: 'hidden',
        transition: 'width 0.3s',
        '&.Mui-focused': { width: { xs: '100%', md: focusedWidth }, borderColor: 'primary.main' },
        '& input::-webkit-search-cancel-button': { display: 'none' },
      }}
    />
  );
}
