import type { FieldSuggestion, FieldValue, Money } from './fields.ts';

const formatFlag = (value: unknown) => (typeof value === 'boolean' ? (value ? 'Yes' : 'No') : undefined);

function formatAmount(value: FieldValue, withCurrency: boolean): string | undefined {
  const { amount, currency } = (value ?? {}) as Partial<Money>;
  if (!amount) return undefined;
  return withCurrency ? `${amount} ${currency}` : JSON.stringify(amount);
}

/** Formats a field's value for people; `none` stands for an empty one, and for one that doesn't fit the field. */
export function formatValue(
  { type, schema }: Pick<FieldSuggestion, 'type' | 'schema'>,
  value: FieldValue | undefined,
  none: string,
): string {
  const labelOf = (one: unknown) =>
    schema.options?.find((option) => option.value === one)?.label ??
    (typeof one === 'string' ? one : undefined);
  const format = (): string | undefined => {
    if (value === null || value === undefined) return undefined;
    switch (type) {
      case 'text':
        return typeof value === 'string' ? value : undefined;
      case 'number':
        return typeof value === 'number' ? JSON.stringify(value) : undefined;
      case 'boolean':
        return formatFlag(value);
      case 'select':
        return formatFlag(value) ?? labelOf(value);
      case 'multi-select':
        if (!Array.isArray(value) || value.length === 0) return undefined;
        return value.map((one) => labelOf(one ?? none)).join(', ');
      case 'money':
      case 'salary':
        return formatAmount(value, type === 'money');
    }
  };
  return format() ?? none;
}
