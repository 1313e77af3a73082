import { FormControlLabel, MenuItem, Stack } from '@mui/material';
import { useForm } from 'react-hook-form';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { RHFSelect } from '../../ui/form/rhf-select.tsx';
import { RHFSwitch } from '../../ui/form/rhf-switch.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { hasVisibleText } from '../../ui/text.ts';
import {
  createFieldValidation,
  FIELD_TYPE_OPTIONS,
  type FieldType,
  type FieldValidation,
  isDropdown,
  keepStoredOptions,
  newField,
  type PersonField,
  PHONE_OPTION,
} from '../field-types.ts';
import { addField, changeField, useSetFields } from './person-fields.ts';

/** Label of the switch that makes a field required. */
export const REQUIRED_LABEL = 'Prevent users from removing the value';

interface CustomFieldForm {
  fieldLabel: string;
  fieldType: FieldType;
  prompt: string;
  /** Options, one per line, as are the currency codes. */
  picklistOptions: string;
  currencyTickers: string;
  isRequired: boolean;
}

const EMPTY_FORM: CustomFieldForm = {
  fieldLabel: '',
  fieldType: 'text',
  prompt: '',
  picklistOptions: '',
  currencyTickers: '',
  isRequired: false,
};

/** Texts that differ between the dialogs for adding and for editing. */
interface Texts {
  title: string;
  submitLabel: string;
  tickersLabel: string;
  tickersPlaceholder: string;
}

interface FrameProps {
  texts: Texts;
  start: CustomFieldForm;
  keptAs: string;
  onSubmit: (form: CustomFieldForm) => Promise<void>;
  onClose: () => void;
}

function CustomFieldDialog({ texts, start, keptAs, onSubmit, onClose }: FrameProps) {
  const methods = useForm({ defaultValues: start });
  const [label, type] = methods.watch(['fieldLabel', 'fieldType']);
  const isPhone = start.fieldType === PHONE_OPTION.value;
  return (
    <DialogFrame
      title={texts.title}
      onClose={onClose}
      methods={methods}
      keptAs={keptAs}
      dividers
      submitLabel={texts.submitLabel}
      canSubmit={hasVisibleText(label)}
      onSubmit={onSubmit}
      aside={
        <FormControlLabel
          // A required field makes no sense here: the last of several choices can always be removed.
          disabled={type === 'multiSelectPicklist'}
          control={<RHFSwitch name="isRequired" />}
          label={REQUIRED_LABEL}
        />
      }
    >
      <Stack sx={{ gap: 2 }}>
        <RHFTextField
          autoFocus
          name="fieldLabel"
          label="Field Label"
          placeholder="Compensation Expectation"
        />
        <RHFSelect name="fieldType" label="Type of Field">
          {[...FIELD_TYPE_OPTIONS, ...(isPhone ? [PHONE_OPTION] : [])].map((option) => (
            <MenuItem key={option.value} value={option.value}>
              {option.label}
            </MenuItem>
          ))}
        </RHFSelect>
        {isDropdown(type) && (
          <RHFTextField
            name="picklistOptions"
            label="Picklist Options"
            placeholder={'Enter your options (one per line)\nMr\nMrs\nMs\nPrefer Not to disclose'}
            multiline
            rows={4}
          />
        )}
        {type === 'currency' && (
          <RHFTextField
            name="currencyTickers"
            label={texts.tickersLabel}
            placeholder={texts.tickersPlaceholder}
            multiline
            rows={4}
          />
        )}
        <RHFTextField
          name="prompt"
          label="Prompt"
          placeholder="Describe what information this field should extract..."
          multiline
          rows={2}
        />
      </Stack>
    </DialogFrame>
  );
}

const readValidation = ({ fieldType, isRequired, picklistOptions, currencyTickers }: CustomFieldForm) =>
  createFieldValidation(
    fieldType,
    !isRequired,
    picklistOptions,
    currencyTickers.trim() ? currencyTickers : undefined,
  );

interface Props {
  teamId: string;
  onClose: () => void;
}

export function AddCustomFieldDialogFromScratchDialog({ teamId, onClose }: Props) {
  const { mutate } = useSetFields(teamId);
  return (
    <CustomFieldDialog
      texts={{
        title: 'Add a Custom Field',
        submitLabel: 'Add',
        tickersLabel: 'Currency Options',
        tickersPlaceholder: 'Enter your options (one per line)\nUSD\nCAD\nPOUND\nPrefer Not to disclose',
      }}
      start={EMPTY_FORM}
      keptAs={`new field ${teamId}`}
      onClose={onClose}
      onSubmit={(form) => {
        const { fieldLabel: label, prompt } = form;
        const field = newField({ key: crypto.randomUUID(), label, prompt, validation: readValidation(form) });
        const success = `Custom Field ${label} created succesfully`;
        return mutate({ change: addField(field), success }, { onSuccess: onClose });
      }}
    />
  );
}

/** A field's limits as the form's values. */
function toForm({ type, nullable, options = [], tickers = [] }: FieldValidation) {
  return {
    fieldType: type,
    isRequired: !nullable,
    picklistOptions: options.map(({ label }) => label).join('\n'),
    currencyTickers: tickers.join('\n'),
  };
}

export function EditCustomFieldDialog({ teamId, field, onClose }: Props & { field: PersonField }) {
  const { mutate } = useSetFields(teamId);
  const start: CustomFieldForm = {
    fieldLabel: field.label,
    prompt: field.prompt,
    ...toForm(field.validation),
  };
  return (
    <CustomFieldDialog
      texts={{
        title: 'Edit Custom Field',
        submitLabel: 'Update',
        tickersLabel: 'Currency Tickers',
        tickersPlaceholder: 'Enter currency codes (one per line)\nUSD\nEUR\nGBP\nCAD',
      }}
      start={start}
      keptAs={`custom field ${teamId} ${field.key}`}
      onClose={onClose}
      onSubmit={(form) => {
        const { fieldLabel: label, prompt } = form;
        // Untouched limits are sent as they were, including those that the form doesn't show.
        const isTouched = Object.entries(toForm(field.validation)).some(
          ([name, value]) => form[name as keyof CustomFieldForm] !== value,
        );
        const validation = isTouched
          ? keepStoredOptions(readValidation(form), field.validation)
          : field.validation;
        const change = changeField(field, { label, prompt, validation });
        const success = `Field "${label}" updated successfully`;
        return mutate({ change, success }, { onSuccess: onClose });
      }}
    />
  );
}
