/** One choice of a dropdown: the text shown, and the one that persons keep. */
interface FieldOption {
  key: string;
  label: string;
  value: string;
}

/** A field's type, and what it allows. */
export interface FieldValidation {
  type: string;
  /** The value may be left empty. */
  nullable: boolean;
  /** Characters of a text, or the bounds of a number. */
  min?: number;
  max?: number;
  /** The choices of the dropdowns. */
  options?: FieldOption[];
  /** The currency codes of an amount. */
  tickers?: string[];
  /** Characters of one word, and words, of several words. */
  minItemLength?: number;
  maxItemLength?: number;
  minItems?: number;
  maxItems?: number;
}

/** A field that the team keeps on its persons; on a person with the person's value. */
export interface PersonField {
  /** Given by the service when it stores the field. */
  $id?: string;
  /** Tells the field from others, and is what persons' values are kept under. */
  key: string;
  label: string;
  /** What to take from meetings. */
  prompt: string;
  /** Always a text, written as the field's type asks; empty in the team's list. */
  value: string;
  recordType: string;
  /** Not on persons, but still filled from meetings. */
  hidden: boolean;
  /** Neither on persons nor filled. */
  disabled: boolean;
  /** On persons, but never changed from meetings. */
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
];

/** A type that only suggested fields have. */
export const PHONE_OPTION = { value: 'phoneNumber', label: 'Phone Number' };

export const getTypeChipLabel = (type: string): string =>
  [...FIELD_TYPE_OPTIONS, PHONE_OPTION].find(({ value }) => value === type)?.label ?? '';

export const isDropdown = (type: string) => type === 'picklist' || type === 'multiSelectPicklist';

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

/** The rules of a new field: options and currency codes are given one a line. */
export function createFieldValidation(
  type: string,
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
    default:
      return { type: 'text', nullable: true, min: 0, max: 100 };
  }
}

/** An edited dropdown keeps what persons have stored for the options whose labels stay. */
export function keepStoredOptions(edited: FieldValidation, before: FieldValidation): FieldValidation {
  if (!edited.options) return edited;
  const left = [...(before.options ?? [])];
  const kept = edited.options.map(({ label }) => {
    const index = left.findIndex((option) => option.label === label);
    return index < 0 ? undefined : left.splice(index, 1)[0]?.value;
  });
  const options = edited.options.map((option, index) => {
    // What stands for another label already would give its persons this one.
    const own = kept.includes(option.value) ? `${option.value}_${index}` : option.value;
    return { ...option, value: kept[index] ?? own };
  });
  return { ...edited, options };
}
