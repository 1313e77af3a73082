import { yupResolver } from '@hookform/resolvers/yup';
import { FormHelperText, MenuItem } from '@mui/material';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { useAccountContext } from '../../core/account.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { FileDropzone } from '../../ui/file-dropzone.tsx';
import { useBoundField } from '../../ui/form/bound-field.ts';
import { ChoicesField } from '../../ui/form/choices-field.tsx';
import { DatePickerField } from '../../ui/form/date-picker-field.tsx';
import { RHFPhoneField } from '../../ui/form/rhf-phone-field.tsx';
import { RHFRadioGroup } from '../../ui/form/rhf-radio-group.tsx';
import { RHFSelect } from '../../ui/form/rhf-select.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import type { PersonField } from '../field-types.ts';
import { CurrencyField } from './currency-field.tsx';
import { getFieldValidationSchema, type PersonFieldForm, readForm, toForm } from './field-rules.ts';
import { useSetFile, useUpdatePersonField } from './person-values.ts';

interface Props {
  teamId: string;
  personId: string;
  field: PersonField;
  onClose: () => void;
}

/** Dialog that changes a person's value of one field. */
export function FieldsDialog(props: Props) {
  return props.field.validation.type === 'file' ? <DocumentDialog {...props} /> : <ValueDialog {...props} />;
}

function ValueDialog({ teamId, personId, field, onClose }: Props) {
  const { mutate } = useUpdatePersonField();
  const [rules] = useState(() => getFieldValidationSchema(field));
  const methods = useForm<PersonFieldForm>({
    defaultValues: toForm(field),
    resolver: yupResolver(rules) as never,
  });
  return (
    <DialogFrame
      title={`Edit ${field.label}`}
      onClose={onClose}
      methods={methods}
      keptAs={`field ${personId} ${field.key}`}
      dividers
      submitLabel="Save"
      onSubmit={() => {
        const value = readForm(field, methods.getValues());
        return mutate({ teamId, personId, field: { ...field, value } }, { onSuccess: onClose });
      }}
    >
      <ValueInput field={field} />
    </DialogFrame>
  );
}

const YES_NO = [
  { label: 'Yes', value: 'true' },
  { label: 'No', value: 'false' },
];

function ValueInput({ field }: { field: PersonField }) {
  const { account } = useAccountContext();
  const { label, prompt, value, validation } = field;
  const { type, options = [] } = validation;
  const input = { name: 'value', label, placeholder: prompt };
  switch (type) {
    case 'multiText':
      return <RHFTextField {...input} autoFocus multiline rows={2} />;
    case 'number':
      return <RHFTextField {...input} autoFocus slotProps={{ htmlInput: { inputMode: 'decimal' } }} />;
    case 'boolean':
      return <YesOrNo label={label} />;
    case 'date':
      return <DatePickerField {...input} />;
    case 'currency':
      return <CurrencyField field={field} />;
    case 'phoneNumber':
      return <RHFPhoneField name="value" label={label} defaultCountry={account?.prefs.defaultRegion?.code} />;
    case 'picklist': {
      // The stored value may have been removed from the options since.
      const isKnown = !value || options.some((option) => option.value === value);
      const offered = isKnown ? options : [...options, { key: 'stored', label: value, value }];
      return (
        <RHFSelect name="value" label={label}>
          {offered.map((option) => (
            <MenuItem key={option.key} value={option.value}>
              {option.label}
            </MenuItem>
          ))}
        </RHFSelect>
      );
    }
    case 'multiSelectPicklist':
      return (
        <ChoicesField
          name="values"
          label={label}
          options={options}
          placeholder={prompt || 'Select options'}
          keepsUnknown
        />
      );
    default:
      return <RHFTextField {...input} autoFocus />;
  }
}

function YesOrNo({ label }: { label: string }) {
  const { isInvalid, message } = useBoundField('value');
  return (
    <>
      <RHFRadioGroup row name="value" options={YES_NO} aria-label={label} />
      <FormHelperText error={isInvalid}>{message}</FormHelperText>
    </>
  );
}

function DocumentDialog({ teamId, personId, field, onClose }: Props) {
  const { mutate, isPending } = useSetFile();
  const [file, setFile] = useState<File>();
  const [isReady, setIsReady] = useState(false);
  return (
    <DialogFrame
      title={`Edit ${field.label}`}
      onClose={onClose}
      dividers
      submitLabel={isPending ? 'Uploading...' : 'Save'}
      canSubmit={isReady}
      onSubmit={() => file && mutate({ teamId, personId, field, file }, { onSuccess: onClose })}
    >
      <FileDropzone isUploaded={isReady} setIsUploaded={setIsReady} onFileSelected={setFile} />
    </DialogFrame>
  );
}
