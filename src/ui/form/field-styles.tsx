import { Checkbox, InputLabel } from '@mui/material';
import { styled, type Theme } from '@mui/material/styles';

export const StyledInputLabel = styled(InputLabel)(({ theme }) => ({ marginBottom: theme.spacing(1) }));

export const PlaceholderText = styled('span')(({ theme }) => ({ color: theme.palette.text.disabled }));

export const StyledCheckBox = styled(Checkbox)(({ theme }) => ({
  margin: theme.spacing(0.5, 1),
  '&:hover': { borderRadius: theme.shape.borderRadius },
}));

const PURPLE_RING = '0 1px 2px 0 rgba(211, 156, 242, 0.08), 0 0 1px 4px #EBD2F9';
const RED_RING = '0 1px 2px 0 rgba(244, 67, 54, 0.08), 0 0 1px 4px rgba(244, 67, 54, 0.12)';

/** Rings around a text field that has the focus or an error. */
export const textFieldActiveState = (theme: Theme) => ({
  '& .MuiOutlinedInput-root': {
    borderRadius: theme.spacing(1),
    '&.Mui-focused': {
      border: `1.5px solid ${theme.palette.purpleBase[50]}`,
      boxShadow: PURPLE_RING,
    },
    '&.Mui-error': {
      border: `1.5px solid ${theme.palette.error.main}`,
      backgroundColor: theme.palette.redBase[96],
      boxShadow: RED_RING,
    },
  },
});
