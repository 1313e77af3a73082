import { yupResolver } from '@hookform/resolvers/yup';
import { Box } from '@mui/material';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { array, object, string } from 'yup';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { ChoicesField } from '../../ui/form/choices-field.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { hasVisibleText } from '../../ui/text.ts';
import { LONGEST_PERSON_NAME } from '../field-values.ts';
import { TYPES_FILTERS_OPTIONS } from '../person-types.ts';
import { type Person, useUpdatePersonMeta } from '../persons.ts';
import { getTypeColor } from '../type-chips.tsx';

const NO_TYPE = 'Select at least one record type';

const aName = (label: string) =>
  string()
    .trim()
    .required(`${label} is required`)
    .test('visible', `${label} is required`, hasVisibleText)
    .max(LONGEST_PERSON_NAME, `${label} must be at most ${LONGEST_PERSON_NAME} characters`);

const rules = object({
  firstName: aName('First name'),
  lastName: aName('Last name'),
  tags: array(string().defined()).required(NO_TYPE).min(1, NO_TYPE),
});

interface Props {
  teamId: string;
  person: Person;
  onClose: () => void;
}

/** Dialog that changes a person's names and types. */
export function MetaDataDialog({ teamId, onClose, ...props }: Props) {
  // Kept from the opening, since the page may reload the person while it is edited.
  const [person] = useState(props.person);
  const { mutate } = useUpdatePersonMeta('Person updated successfully');
  const { firstName = '', lastName = '', tags = [] } = person;
  const methods = useForm({
    defaultValues: { firstName, lastName, tags },
    resolver: yupResolver(rules),
  });
  return (
    <DialogFrame
      title="Meta Data"
      onClose={onClose}
      methods={methods}
      keptAs={`names ${person.$id}`}
      dividers
      submitLabel="Save"
      onSubmit={(edited) => mutate({ teamId, person, edited }, { onSuccess: onClose })}
    >
      <Box sx={{ display: 'grid', gridTemplateColumns: { xs: '1fr', sm: '1fr 1fr' }, gap: 2 }}>
        <RHFTextField autoFocus name="firstName" label="First Name" placeholder="Enter first name" />
        <RHFTextField name="lastName" label="Last Name" placeholder="Enter last name" />
        <Box sx={{ gridColumn: '1 / -1' }}>
          <ChoicesField
            name="tags"
            label="Record Type"
            options={TYPES_FILTERS_OPTIONS}
            placeholder="Select record types"
            getChipColor={getTypeColor}
          />
        </Box>
      </Box>
    </DialogFrame>
  );
}
