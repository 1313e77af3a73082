import { string } from 'yup';

/** Fewest characters of a password. */
export const SHORTEST_PASSWORD = 8;

/** Digits of the code that is mailed to whoever sets a first password, and the time for which it works. */
export const CODE_LENGTH = 6;
export const CODE_SECONDS = 600;

/** Rules for every new password: `hint` is shown beforehand, `message` when the rule is broken. */
export const PASSWORD_RULES = [
  {
    pattern: new RegExp(`^.{${SHORTEST_PASSWORD}}`, 's'),
    hint: `Must be at least ${SHORTEST_PASSWORD} characters long`,
    message: `Password must be at least ${SHORTEST_PASSWORD} characters long`,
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

/** Rule for a field with a new password; `missing` is the message for an empty one. */
export const aNewPassword = (missing: string) =>
  PASSWORD_RULES.reduce(
    (rule, { pattern, message }) => rule.matches(pattern, message),
    string().required(missing),
  );

export const newPassword = aNewPassword('Password is required');
