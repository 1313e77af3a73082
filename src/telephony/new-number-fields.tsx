import { Box } from '@mui/material';
import { type ComponentProps, useId } from 'react';
import { boolean, object } from 'yup';
import { StyledInputLabel } from '../ui/form/field-styles.tsx';
import { RHFPhoneField } from '../ui/form/rhf-phone-field.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { ownNumberRules } from './own-number-rules.ts';

/** Rules of a form with the member's own number. */
export const OutboundNumberSchema = object({
  ...ownNumberRules,
  extension: ownNumberRules.extension.defined(),
  teamScope: boolean().defined(),
});

interface Props
  extends Pick<ComponentProps<typeof RHFPhoneField>, 'label' | 'defaultCountry' | 'onlyCountries'> {
  /** Whether number and extension stand in one box, with a line between them. */
  isOneBox?: boolean;
}

const SIDE_BY_SIDE = {
  flexWrap: 'wrap',
  gap: 2,
  '& > *': { flex: '1 1 150px' },
  '& > :first-of-type': { flex: '2 1 270px' },
};

const ONE_BOX = {
  '& input': { fontSize: 14 },
  '& > :first-of-type': { flexGrow: 1, '& .MuiOutlinedInput-root': { px: 1, borderRadius: '4px 0 0 4px' } },
  '& > :last-of-type': {
    flex: '0 0 100px',
    ml: '-1px',
    // The box has one label that is seen.
    '& label': { opacity: 0 },
    '& .MuiOutlinedInput-root': { px: 1.5, borderRadius: '0 4px 4px 0' },
    '& .MuiFormHelperText-root': { mx: 0, textAlign: 'right' },
  },
  '&:has(.Mui-error) .MuiOutlinedInput-notchedOutline': { borderColor: 'error.main' },
};

/** Inputs for the number and its extension. */
export function NewNumberFields({ isOneBox = false, ...props }: Props) {
  const extensionId = useId();
  return (
    <Box
      // With room for the field's error text.
      sx={{ display: 'flex', mb: 1, ...(isOneBox ? ONE_BOX : SIDE_BY_SIDE) }}
    >
      {/* The field reads its default country only once, so a new default needs a new field. */}
      <RHFPhoneField key={props.defaultCountry} name="phoneNumber" {...props} />
      <div>
        <StyledInputLabel htmlFor={extensionId}>Extension</StyledInputLabel>
        <RHFTextField
          id={extensionId}
          name="extension"
          placeholder={isOneBox ? 'Extension' : 'Enter extension'}
        />
      </div>
    </Box>
  );
}
