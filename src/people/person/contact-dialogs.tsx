import { yupResolver } from '@hookform/resolvers/yup';
import { Box, MenuItem, Stack, Tooltip } from '@mui/material';
import { isValidPhoneNumber } from 'libphonenumber-js/max';
import { type ReactNode, useState } from 'react';
import { useFieldArray, useForm } from 'react-hook-form';
import { array, object, type StringSchema, string } from 'yup';
import { useAccountContext } from '../../core/account.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { RHFPhoneField } from '../../ui/form/rhf-phone-field.tsx';
import { RHFSelect } from '../../ui/form/rhf-select.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { IconButtonTooltip } from '../../ui/icon-button-tooltip.tsx';
import { SteadyButton } from '../../ui/steady-button.tsx';
import { MOST_CONTACTS } from '../field-values.ts';
import { EMAIL_TYPES, type Person, PHONE_TYPES, useUpdatePersonMeta } from '../persons.ts';

const rulesFor = (value: StringSchema<string>) =>
  object({ entries: array(object({ value, type: string().defined() })).defined() });

/** Texts and rules that differ between e-mail addresses and phone numbers. */
const LISTS = {
  emails: {
    title: 'Emails',
    types: EMAIL_TYPES,
    firstType: 'work',
    add: 'Add Another Email',
    full: 'You are only allowed to add 5 emails',
    success: 'Emails updated successfully',
    rules: rulesFor(string().trim().required('Email is required').email('Enter a valid email address')),
  },
  phoneNumbers: {
    title: 'Phone Numbers',
    types: PHONE_TYPES,
    firstType: 'mobile',
    add: 'Add Another Number',
    full: 'You are only allowed to add 5 phone numbers',
    success: 'Phone Numbers updated successfully',
    rules: rulesFor(
      string()
        .required('Phone number is required')
        .test(
          'phone-number',
          'The phone number you entered is invalid',
          (number = '') => number === '' || isValidPhoneNumber(number),
        ),
    ),
  },
};

type ListName = keyof typeof LISTS;

interface Props {
  teamId: string;
  person: Person;
  onClose: () => void;
}

export const EmailsDialog = (props: Props) => <ContactsDialog {...props} list="emails" />;
export const PhoneNumbersDialog = (props: Props) => <ContactsDialog {...props} list="phoneNumbers" />;

/**
 * Dialog for a person's e-mail addresses or phone numbers. Deleted entries can be restored until it closes.
 */
function ContactsDialog({ teamId, onClose, list, ...props }: Props & { list: ListName }) {
  // Kept from the opening, since the page may reload the person while it is edited.
  const [person] = useState(props.person);
  const { title, types, firstType, add, full, success, rules } = LISTS[list];
  const { mutate } = useUpdatePersonMeta(success);
  const { account } = useAccountContext();
  const stored = person[list] ?? [];
  const methods = useForm({
    defaultValues: { entries: stored.length > 0 ? stored : [{ value: '', type: firstType }] },
    resolver: yupResolver(rules),
  });
  const { fields, append, insert, remove } = useFieldArray({ control: methods.control, name: 'entries' });
  const [deleted, setDeleted] = useState<{ index: number; entry: { value: string; type: string } }[]>([]);
  const isFull = fields.length >= MOST_CONTACTS;

  const deleteEntry = (index: number) => {
    setDeleted([...deleted, { index, entry: methods.getValues(`entries.${index}`) }]);
    remove(index);
  };
  const undoDelete = () => {
    const last = deleted.at(-1);
    if (!last) return;
    insert(Math.min(last.index, fields.length), last.entry);
    setDeleted(deleted.slice(0, -1));
  };

  return (
    <DialogFrame
      title={title}
      onClose={onClose}
      methods={methods}
      keptAs={`${list} ${person.$id}`}
      dividers
      submitLabel="Save"
      onSubmit={({ entries }) =>
        mutate({ teamId, person, edited: { [list]: entries } }, { onSuccess: onClose })
      }
      aside={
        deleted.length > 0 && (
          <UnlessFull text={isFull && full}>
            <SteadyButton
              size="small"
              startIcon={<AppIcon icon="mdi:undo" />}
              disabled={isFull}
              onClick={undoDelete}
            >
              Undo Delete
            </SteadyButton>
          </UnlessFull>
        )
      }
    >
      <Stack sx={{ gap: 2 }}>
        {fields.map(({ id }, index) => (
          <Box
            key={id}
            sx={{
              display: 'grid',
              gridTemplateColumns: { xs: '1fr auto', sm: '1fr 160px 40px' },
              columnGap: 1,
              rowGap: 1.5,
              alignItems: 'start',
              '& > :first-of-type': { gridColumn: { xs: '1 / -1', sm: 'auto' } },
            }}
          >
            {list === 'emails' ? (
              <RHFTextField
                autoFocus={stored.length === 0}
                name={`entries.${index}.value`}
                label="Email"
                type="email"
                placeholder="Enter an email address"
              />
            ) : (
              <RHFPhoneField
                autoFocus={stored.length === 0}
                name={`entries.${index}.value`}
                label="Phone Number"
                defaultCountry={account?.prefs.defaultRegion?.code}
              />
            )}
            <RHFSelect name={`entries.${index}.type`} label="Type">
              {types.map(({ label, value }) => (
                <MenuItem key={value} value={value}>
                  {label}
                </MenuItem>
              ))}
            </RHFSelect>
            {fields.length > 1 && (
              <Box sx={{ mt: 4 }}>
                <IconButtonTooltip title="Delete" color="error" onClick={() => deleteEntry(index)}>
                  <AppIcon icon="mdi:delete-outline" />
                </IconButtonTooltip>
              </Box>
            )}
          </Box>
        ))}
        <UnlessFull text={isFull && full}>
          <SteadyButton
            size="small"
            variant="outlined"
            startIcon={<AppIcon icon="mdi:plus" />}
            disabled={isFull}
            onClick={() => append({ value: '', type: 'work' })}
          >
            {add}
          </SteadyButton>
        </UnlessFull>
      </Stack>
    </DialogFrame>
  );
}

/** Tooltip for a button that is disabled because the list is full. */
const UnlessFull = ({ text, children }: { text: string | false; children: ReactNode }) => (
  <Tooltip title={text}>
    <Box component="span" sx={{ alignSelf: 'start' }}>
      {children}
    </Box>
  </Tooltip>
);
