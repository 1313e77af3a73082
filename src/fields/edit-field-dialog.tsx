import { yupResolver } from '@hookform/resolvers/yup';
import { Stack } from '@mui/material';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { SelectFieldInput } from '../ui/form/select-field-input.tsx';
import { type FieldForm, FLAG_OPTIONS, optionsOf, rulesFor } from './field-forms.ts';
import type { FieldSuggestion, FieldValue } from './fields.ts';

const LONG_TEXT = 50;

interface Props {
  meetingId: string;
  field: FieldSuggestion;
  onClose: () => void;
  onUpdate: (value: FieldValue) => void;
}

/** Dialog to correct what is proposed for a field. Nothing is sent yet. */
export function EditFieldDialog({ meetingId, field, onClose, onUpdate }: Props) {
  const [rules] = useState(() => rulesFor(field));
  const methods = useForm<FieldForm>({
    mode: 'onTouched',
    defaultValues: rules.start,
    resolver: yupResolver(rules.schema),
  });
  return (
    <DialogFrame
      title="Edit"
      onClose={onClose}
      methods={methods}
      keptAs={`field ${meetingId} ${field.id}`}
      submitLabel="Update"
      onSubmit={(form) => {
        onUpdate(rules.read(form));
        onClose();
      }}
      width={492}
    >
      <Stack spacing={2} sx={{ pt: 1 }}>
        <FieldInputs field={field} />
      </Stack>
    </DialogFrame>
  );
}

const toOptions = (values: string[] = []) => values.map((value) => ({ label: value, value }));

function FieldInputs({ field }: { field: FieldSuggestion }) {
  const { type, schema, value, suggested } = field;
  const { description: label, nullable, properties } = schema;
  switch (type) {
    case 'boolean':
      return <SelectFieldInput name="value" label={label} options={FLAG_OPTIONS} isNullable={nullable} />;
    case 'select':
      return <SelectFieldInput name="value" label={label} options={optionsOf(field)} isNullable={nullable} />;
    case 'multi-select':
      return (
        <SelectFieldInput
          name="values"
          label={label}
          options={optionsOf(field)}
          isNullable={nullable}
          isMultiValue
        />
      );
    case 'money':
    case 'salary':
      return (
        <>
          <RHFTextField autoFocus name="amount" label={label} />
          <SelectFieldInput name="currency" label="Currency" options={toOptions(properties?.currency.enum)} />
          {type === 'salary' && (
            <SelectFieldInput
              name="timeframe"
              label="Time frame"
              options={toOptions(properties?.timeframe?.enum)}
            />
          )}
        </>
      );
    default: {
      // An input of one line would join those of comments.
      const isLong = schema.isAddedTo || String(suggested ?? value ?? '').length > LONG_TEXT;
      return (
        <RHFTextField autoFocus name="value" label={label} multiline={isLong} minRows={2} maxRows={10} />
      );
    }
  }
}
