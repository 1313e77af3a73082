import { string } from 'yup';

/** What a new password must have, wherever one is chosen, as a hint and as it is told when missing. */
export const PASSWORD_RULES = [
  {
    pattern: /^.{8}/s,
    hint: 'Must be at least 8 characters long',
    message: 'Password must be at least 8 characters long',
  },
  {
    pattern: /[A-Z]/,
    hint: 'Must contain at least 1 uppercase letter',
    message: 'Password must contain at least 1 uppercase letter',
  },
  {
    pattern: /[0-9]/,
    hint: 'Must contain at least 1 digit (0-9)',
    message: 'Password must contain at least 1 digit',
  },
  {
    pattern: /[!@#$%^&*(),.?":{}|<>]/,
    hint: 'Must contain at least 1 special character (e.g. !@#$%^&*)',
    message: 'Password must contain at least 1 special character',
  },
];

/** `missing` is said of an empty field. */
export const aNewPassword = (missing: string) =>
  PASSWORD_RULES.reduce(
    (rule, { pattern, message }) => rule.matches(pattern, message),
    string().required(missing),
  );

export const newPassword = aNewPassword('Password is required');
