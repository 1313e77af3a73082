import { isValidPhoneNumber } from 'libphonenumber-js/max';
import { string } from 'yup';

/** Rules for a member's own number before its verification, for the form and for the service, which checks them again. */
export const ownNumberRules = {
  phoneNumber: string()
    .defined()
    .required('Phone number is required')
    .test('phone-number', 'Invalid phone number', (number) => isValidPhoneNumber(number))
    .test('no-extension', 'Enter the extension in its own field', (number) => !number.includes(',')),
  extension: string().matches(/^\d*$/, 'Extension must be a number'),
};
