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
