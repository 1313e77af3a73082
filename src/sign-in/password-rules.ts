import { string } from 'yup';

/** What a new password must have, wherever one is chosen. */
export const newPassword = string()
  .required('Password is required')
  .min(8, 'Password must be at least 8 characters long')
  .matches(/[A-Z]/, 'Password must contain at least 1 uppercase letter')
  .matches(/[0-9]/, 'Password must contain at least 1 digit')
  .matches(/[!@#$%^&*(),.?":{}|<>]/, 'Password must contain at least 1 special character');
