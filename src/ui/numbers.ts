/** Formats a number for the person's locale; other values stay as they are. */
export function formatValueToLocaleString<T>(value: T): T | string {
  if (typeof value !== 'number' && (typeof value !== 'string' || !value.trim())) return value;
  const number = Number(value);
  return Number.isNaN(number) ? value : number.toLocaleString();
}

/** "$1,234.50" */
export const formatCurrency = (amount: number, currency = 'USD') =>
  new Intl.NumberFormat('en-US', { style: 'currency', currency }).format(amount);
