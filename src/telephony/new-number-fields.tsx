import { Box } from '@mui/material';
import { isValidPhoneNumber } from 'libphonenumber-js/max';
import { type ComponentProps, useId } from 'react';
import { boolean, object, string } from 'yup';
import { StyledInputLabel } from '../ui/form/field-styles.tsx';
import { RHFPhoneField } from '../ui/form/rhf-phone-field.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';

/** Rules for a member's own number before its verification. */
export const OutboundNumberSchema = object({
  phoneNumber: string()
    .defined()
    .required('Phone number is required')
    .test('phone-number', 'Invalid phone number', (number) => isValidPhoneNumber(number))
    .test('no-extension', 'Enter the extension in its own field', (number) => !number.includes(',')),
  extension: string().defined().matches(/^\d*$/, 'Extension must be a number'),
  teamScope: boolean().defined(),
});

type Props = Pick<ComponentProps<typeof RHFPhoneField>, 'label' | 'defaultCountry' | 'onlyCountries'>;

/** Inputs for the number and its extension. */
export function NewNumberFields(props: Props) {
  const extensionId = useId();
  return (
    <Box
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        gap: 2,
        '& > *': { flex: '1 1 150px' },
        '& > :first-of-type': { flex: '2 1 270px' },
        // Room for the field's error text.
        mb: 1,
      }}
    >
      {/* The field reads its default country only once, so a new default needs a new field. */}
      <RHFPhoneField key={props.defaultCountry} name="phoneNumber" {...props} />
      <div>
        <StyledInputLabel htmlFor={extensionId}>Extension</StyledInputLabel>
        <RHFTextField id={extensionId} name="extension" placeholder="Enter extension" />
      </div>
    </Box>
  );
}
