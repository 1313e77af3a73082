import { Fragment } from 'react';
import { formatPhoneNumber } from './phone-numbers.ts';

/** Phone number in groups of digits. Its text stays as it is stored, so that it can be found and copied. */
export function PhoneNumber({ value }: { value: string }) {
  const groups = formatPhoneNumber(value).split(' ');
  if (groups.join('') !== value) return value;
  return groups.map((group, index) => (
    <span key={index} style={index > 0 ? { marginLeft: '0.25em' } : undefined}>
      {group}
    </span>
  ));
}

export const PhoneNumbers = ({ values }: { values: string[] }) =>
  values.map((value, index) => (
    <Fragment key={value}>
      {index > 0 && ', '}
      <PhoneNumber value={value} />
    </Fragment>
  ));
