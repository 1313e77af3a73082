import { Box, InputBase, type InputBaseProps } from '@mui/material';
import { useRef, useState } from 'react';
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
  onFocus,
  onBlur,
  ...props
}: Props) {
  const [isWide, setIsWide] = useState(false);
  const shrinking = useRef<AbortController>(undefined);
  /** Waits for the end of a press or key, since what is being pressed beside the field would move away. */
  const shrinkAfterPress = () => {
    const waiting = new AbortController();
    shrinking.current = waiting;
    const shrink = () => {
      waiting.abort();
      setIsWide(false);
    };
    for (const end of ['mouseup', 'keyup']) addEventListener(end, shrink, { signal: waiting.signal });
  };
  return (
    <InputBase
      {...props}
      onFocus={(event) => {
        shrinking.current?.abort();
        setIsWide(true);
        onFocus?.(event);
      }}
      onBlur={(event) => {
        shrinkAfterPress();
        onBlur?.(event);
      }}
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
        width: { xs: '100%', md: isWide ? focusedWidth : width },
        pl: 1.5,
        flexShrink: { xs: 1, md: 0 },
        typography: 'body2',
        border: 1,
        borderColor: 'greyBase.90',
        borderRadius: 100,
        bgcolor: 'background.paper',
        overflow: 'hidden',
        // It shrinks at once, so that a menu opens where its pill stands then.
        transition: isWide ? 'width 0.3s' : undefined,
        '&.Mui-focused': { borderColor: 'primary.main' },
        '& input::-webkit-search-cancel-button': { display: 'none' },
      }}
    />
  );
}
