/** Writes a number as the person's locale does; anything that is no number stays as it is. */
export function formatValueToLocaleString<T>(value: T): T | string {
  if (typeof value !== 'number' && (typeof value !== 'string' || !value.trim())) return value;
  const number = Number(value);
  return Number.isNaN(number) ? value : number.toLocaleString();
}

/** "$1,234.50" */
export const formatCurrency = (amount: number, currency = 'USD') =>
  new Intl.NumberFormat('en-US', { style: 'currency', currency }).format(amount);
