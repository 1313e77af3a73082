import { array, lazy, object, string } from 'yup';
import { LONGEST_MEMBER_NAME } from '../core/text-limits.ts';
import { hasVisibleText } from '../ui/text.ts';
import type { TeamMember } from './team-members.ts';

/** Form rules for inviting one person. Addresses of the team's members are refused, in any case. */
export function inviteeRules(members: readonly TeamMember[]) {
  const taken = new Set(members.map(({ email }) => email.toLowerCase()));
  return {
    name: string()
      .trim()
      .required('Member name is required')
      .test('visible', 'Member name is required', (name) => hasVisibleText(name))
      .max(LONGEST_MEMBER_NAME, `Member name must be at most ${LONGEST_MEMBER_NAME} characters`),
    email: string()
      .trim()
      .required('Member email address is required')
      .email('Enter a valid email address')
      .test(
        'is-already-member',
        'This person is already on your team!',
        (email) => !taken.has(email.toLowerCase()),
      ),
  };
}

interface InviteeRow {
  name: string;
  email: string;
}

const isEmpty = (row: InviteeRow) => !row.name.trim() && !row.email.trim();

/** Form rules for inviting several people, each only once. Empty rows are ignored. */
export function inviteeListRules(members: readonly TeamMember[]) {
  const id = string().required();
  const row = object({ id, ...inviteeRules(members) });
  const noRow = object({ id, name: string().defined(), email: string().defined() });
  return array(lazy((value: InviteeRow) => (isEmpty(value) ? noRow : row)))
    .required()
    .test('once', (rows, { createError, path }) => {
      const emails = rows.map(({ email }) => email.toLowerCase());
      const second = emails.findIndex((email, index) => email && emails.indexOf(email) < index);
      if (second < 0) return true;
      return createError({ path: `${path}[${second}].email`, message: 'This person is already on the list' });
    });
}
