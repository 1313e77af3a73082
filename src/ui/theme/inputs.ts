import type { Theme } from '@mui/material/styles';
import type { Controls } from './names.ts';
import { pxToRem } from './text.ts';

/** Styles of fields, selects, checkboxes, switches and sliders. */
export function inputs({ palette, typography, customShadows }: Theme): Controls {
  const grey = palette.greyBase;
  const { text, action, background } = palette;
  const underline = { '&::before': { borderBottomColor: grey[50] } };

  return {
    MuiAutocomplete: {
      styleOverrides: {
        // The height of a text field, even with chips in it.
        inputRoot: {
          rowGap: 4,
          '&.MuiOutlinedInput-root .MuiAutocomplete-input.MuiOutlinedInput-input': { padding: 0 },
          '&.MuiOutlinedInput-root:not(.MuiInputBase-sizeSmall)': { paddingBlock: 13, paddingLeft: 16 },
        },
        tag: { margin: '-1px 6px -1px 0' },
        paper: { boxShadow: customShadows.z20 },
        option: { '&.MuiAutocomplete-option.Mui-focused': { backgroundColor: grey[96] } },
      },
    },
    MuiCheckbox: {
      styleOverrides: {
        root: {
          padding: 0,
          // A larger area for touch.
          '@media (pointer: coarse)': {
            '& > input': { inset: -8, width: 'calc(100% + 16px)', height: 'calc(100% + 16px)' },
          },
        },
      },
    },
    MuiFormControlLabel: {
      styleOverrides: {
        // The library's margins allow for a padding that our checkboxes and switches don't have.
        root: { marginLeft: 0, '& .MuiSwitch-root, & .MuiCheckbox-root': { marginRight: 8 } },
      },
    },
    MuiInputBase: {
      styleOverrides: {
        root: { '&.Mui-disabled svg': { color: text.disabled } },
        input: {
          '&::placeholder': { opacity: 1, color: text.disabled },
          // iPhones zoom into fields with smaller letters, and don't zoom out again.
          '@supports (-webkit-touch-callout: none)': { '&:is(input, textarea)': { fontSize: 16 } },
        },
      },
    },
    MuiInput: { styleOverrides: { root: underline } },
    MuiFilledInput: {
      styleOverrides: {
        root: {
          ...underline,
          backgroundColor: grey[50],
          '&:hover': { backgroundColor: grey[50] },
          '&.Mui-focused': { backgroundColor: action.focus },
          '&.Mui-disabled': { backgroundColor: action.disabledBackground },
        },
      },
    },
    MuiOutlinedInput: {
      styleOverrides: {
        root: {
          '&.Mui-disabled .MuiOutlinedInput-notchedOutline': { borderColor: action.disabledBackground },
        },
        notchedOutline: { borderColor: grey[50] },
      },
    },
    // A button at a field's end must not make the field taller.
    MuiInputAdornment: { styleOverrides: { root: { maxHeight: 22 } } },
    MuiInputLabel: {
      defaultProps: { shrink: true },
      styleOverrides: {
        // Labels stand above their fields.
        root: {
          position: 'static',
          transform: 'none',
          maxWidth: '100%',
          marginBottom: 8,
          '&, &.Mui-focused': { color: text.primary },
          fontSize: typography.subtitle1.fontSize,
          fontWeight: 600,
        },
      },
    },
    MuiSelect: {
      styleOverrides: {
        root: {
          height: 40,
          // Room for the chips of a multiple choice, which may wrap.
          '&:has(.MuiSelect-multiple)': { height: 'auto', minHeight: 40 },
          borderRadius: 4,
          fontSize: typography.body2.fontSize,
          fontWeight: 600,
          color: text.secondary,
          backgroundColor: background.paper,
          '& .MuiOutlinedInput-notchedOutline': { borderColor: grey[80] },
          '&:hover .MuiOutlinedInput-notchedOutline': { borderColor: grey[50] },
          '&.Mui-focused .MuiOutlinedInput-notchedOutline': { border: `1px solid ${grey[40]}` },
        },
        select: { padding: '10px 16px' },
      },
    },
    MuiSlider: { styleOverrides: { root: { height: 8 } } },
    MuiSwitch: {
      defaultProps: { disableRipple: true },
      styleOverrides: {
        root: { width: 40, height: 24, padding: 0, overflow: 'visible' },
        // All switches have one size. The library's small one would draw the thumb beside our track.
        sizeSmall: {
          '& .MuiSwitch-switchBase': { padding: 3, '&.Mui-checked': { padding: 2 } },
          '& .MuiSwitch-thumb': { width: 18, height: 18 },
        },
        switchBase: {
          padding: 3,
          transitionDuration: '300ms',
          color: grey[40],
          // The library's takes presses beside the switch, too.
          '& .MuiSwitch-input': { left: 0, width: 40 },
          '&.Mui-checked': {
            padding: 2,
            transform: 'translateX(16px)',
            color: '#fff',
            '& .MuiSwitch-input': { left: -16 },
            '& .MuiSwitch-thumb': { width: 20, height: 20 },
            '& + .MuiSwitch-track': { opacity: 1, border: 0, backgroundColor: palette.primary.main },
          },
          '&.Mui-disabled': { color: grey[40] },
          '&.Mui-disabled.Mui-checked': { color: '#fff' },
          '&.Mui-disabled .MuiSwitch-thumb, &.Mui-disabled + .MuiSwitch-track': { opacity: 0.5 },
          '&.Mui-focusVisible': { outline: 0 },
          '&.Mui-focusVisible .MuiSwitch-thumb': { color: '#fff', border: '6px solid #666666' },
        },
        thumb: { width: 18, height: 18, boxShadow: 'none' },
        track: {
          borderRadius: 12,
          opacity: 1,
          backgroundColor: background.default,
          border: `2px solid ${palette.grey.lighter}`,
          transition: 'background-color 500ms',
        },
      },
    },
    MuiTextField: {
      styleOverrides: {
        root: {
          minHeight: 48,
          '& .MuiOutlinedInput-root': {
            padding: '13px 16px',
            border: `1px solid ${grey[80]}`,
            borderRadius: 4,
            backgroundColor: background.paper,
            '&:hover': { borderColor: grey[50] },
            '&.Mui-focused': { borderColor: grey[40] },
            '&.Mui-error': { borderColor: palette.error.main },
            '&.Mui-disabled': { backgroundColor: background.default, borderColor: grey[80] },
          },
          '& .MuiOutlinedInput-notchedOutline': { border: 0 },
          '& .MuiOutlinedInput-input, & .MuiSelect-select.MuiOutlinedInput-input.MuiInputBase-input': {
            padding: 0,
          },
          '& input.MuiOutlinedInput-input': {
            height: 22,
            // Hides the browser's colour for autofilled text, which would cover only the middle of the field.
            '&:-webkit-autofill': { boxShadow: `0 0 0 100px ${background.paper} inset` },
          },
        },
      },
    },
    MuiFormHelperText: {
      styleOverrides: {
        // The negative margin lets the text use part of the gap to the next field.
        root: {
          margin: '4px 0 -8px',
          fontSize: pxToRem(12),
          lineHeight: 16 / 12,
          '&.Mui-error': { color: palette.error.dark },
        },
      },
    },
  };
}
