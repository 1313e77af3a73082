/** One choice of a dropdown: `label` is shown, `value` is stored on persons. */
interface FieldOption {
  key: string;
  label: string;
  value: string;
}

/** A field's type and its limits. */
export interface FieldValidation {
  type: FieldType;
  /** Whether the value may be left empty. */
  nullable: boolean;
  /** Bounds: of a text's length or of a number. */
  min?: number;
  max?: number;
  /** Choices of a dropdown. */
  options?: FieldOption[];
  /** Currency codes of an amount. */
  tickers?: string[];
  /** Bounds of a list of words: the length of each word, then their number. */
  minItemLength?: number;
  maxItemLength?: number;
  minItems?: number;
  maxItems?: number;
}

/** A field that the team defined for its persons. On a person it also holds the person's value. */
export interface PersonField {
  /** Id, which the service gives when it stores the field. */
  $id?: string;
  /** Unique key, under which persons' values are stored. */
  key: string;
  label: string;
  /** Instruction for filling the field from meetings. */
  prompt: string;
  /** Value as a text in the format of the field's type; empty in the team's list. */
  value: string;
  recordType: string;
  /** Whether the field is left out on persons' pages; it is still filled from meetings. */
  hidden: boolean;
  /** Whether the field is neither shown nor filled. */
  disabled: boolean;
  /** Whether meetings never change the value. */
  lock: boolean;
  validation: FieldValidation;
}

export const newField = (
  given: Pick<PersonField, 'key' | 'label' | 'prompt' | 'validation'>,
): PersonField => ({
  ...given,
  value: '',
  recordType: 'person',
  hidden: false,
  disabled: false,
  lock: false,
});

export const FIELD_TYPE_OPTIONS = [
  { value: 'text', label: 'Text Field' },
  { value: 'boolean', label: 'Boolean' },
  { value: 'currency', label: 'Currency' },
  { value: 'date', label: 'Date' },
  { value: 'file', label: 'File' },
  { value: 'picklist', label: 'Dropdown' },
  { value: 'multiSelectPicklist', label: 'Multi Select Dropdown' },
  { value: 'multiText', label: 'Multi Text' },
  { value: 'number', label: 'Number' },
] as const;

/** Type that only suggested fields have. */
export const PHONE_OPTION = { value: 'phoneNumber', label: 'Phone Number' } as const;

export type FieldType = (typeof FIELD_TYPE_OPTIONS | [typeof PHONE_OPTION])[number]['value'];

export const getTypeChipLabel = (type: FieldType): string =>
  [...FIELD_TYPE_OPTIONS, PHONE_OPTION].find(({ value }) => value === type)?.label ?? '';

export const isDropdown = (type: FieldType) => type === 'picklist' || type === 'multiSelectPicklist';

const getLines = (text: string) =>
  text
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter((line) => line !== '');

const parsePicklistOptions = (text = ''): FieldOption[] =>
  getLines(text).map((label, index) => ({
    key: `option-${index}`,
    label,
    value: label.toLowerCase().replace(/\s+/g, '_'),
  }));

const parseCurrencyTickers = (text = 'USD') => getLines(text).map((line) => line.toUpperCase());

/** Limits of a new field. Options and currency codes are given one per line. */
export function createFieldValidation(
  type: FieldType,
  nullable: boolean,
  optionText?: string,
  tickerText?: string,
): FieldValidation {
  switch (type) {
    case 'text':
      return { type, nullable, min: 0, max: 100 };
    case 'number':
      return { type, nullable, min: 0, max: 999_999 };
    case 'multiText':
      return { type, nullable, minItemLength: 0, maxItemLength: 500, minItems: 0, maxItems: 10 };
    case 'currency':
      return { type, nullable, tickers: parseCurrencyTickers(tickerText) };
    case 'picklist':
      return { type, nullable, options: parsePicklistOptions(optionText) };
    case 'multiSelectPicklist':
      return { type, nullable: true, options: parsePicklistOptions(optionText) };
    case 'boolean':
    case 'date':
    case 'file':
    case 'phoneNumber':
      return { type, nullable };
  }
}

/**
 * Limits of an edited dropdown. Options that keep their label keep their stored value too, so that persons
 * don't lose theirs.
 */
export function keepStoredOptions(edited: FieldValidation, before: FieldValidation): FieldValidation {
  if (!edited.options) return edited;
  const left = [...(before.options ?? [])];
  const kept = edited.options.map(({ label }) => {
    const index = left.findIndex((option) => option.label === label);
    return index < 0 ? undefined : left.splice(index, 1)[0]?.value;
  });
  const options = edited.options.map((option, index) => {
    // A value that already belongs to another label would give that label's persons this one.
    const own = kept.includes(option.value) ? `${option.value}_${index}` : option.value;
    return { ...option, value: kept[index] ?? own };
  });
  return { ...edited, options };
}
