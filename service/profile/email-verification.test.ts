import { expect, test } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { mails } from '../server/mail.ts';
import { accounts } from '../server/records.ts';
import type { Member } from '../teams/make-team.ts';

const { store, ask, add } = serviceInMemory();
const { sendVerificationEmail, updateVerification } = endpoints.v1.accounts;

test('an address is verified by its owner with the mailed link, which may be opened again', async () => {
  const anna = add('Viewer');
  store.update(accounts, anna.accountId, { emailVerification: false });
  await ask(anna, 'POST', sendVerificationEmail(anna.accountId));
  const mailed = Object.fromEntries(new URL(store.find(mails).at(-1)!.link!).searchParams);
  const verify = (member: Member) => ask(member, 'POST', updateVerification(member.accountId), mailed);

  const refused = { status: 400, code: 'invalid_or_expired_otp' };
  expect(await verify(add('Viewer', anna.teamId, 'Ben'))).toMatchObject(refused);
  expect(store.get(accounts, anna.accountId)?.emailVerification).toBe(false);
  expect(await verify(anna)).toMatchObject({ status: 204 });
  expect(store.get(accounts, anna.accountId)?.emailVerification).toBe(true);
  expect(await verify(anna)).toMatchObject({ status: 204 });
  // The link works only once, also for an address that is unverified again.
  store.update(accounts, anna.accountId, { emailVerification: false });
  expect(await verify(anna)).toMatchObject(refused);
});
