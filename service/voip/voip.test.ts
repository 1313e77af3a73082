/*
 * Runs phone numbers, bundles, calling packages and billing through the endpoints of one service
 * in memory. All tests share its store, so each adds its own owner and thereby its own team.
 * Numbers on offer are shared between teams, though, which is why tests that keep a number search
 * for different digits. Where no request would bring about a state, such as a finished call,
 * records are put into the store directly.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { callerIds } from '../server/records.ts';
import type { Member } from '../teams/make-team.ts';
import { noterraNumbers } from '../telephony/caller-ids.ts';
import { phoneCalls } from '../telephony/phone-calls.ts';
import { callingPackages } from './calling-packages.ts';

const { store, app, ask, add } = serviceInMemory();
const { billing, createBillingPortal, dialer, members, phoneNumbers, productSubscription } =
  endpoints.v1.teams;
const { regulatoryCompliance: compliance } = phoneNumbers;

// Puts the real clock back even after a failed test, so a frozen date never reaches the next one.
afterEach(() => void vi.useRealTimers());

const numbersOf = async (owner: Member) =>
  (await ask(owner, 'GET', phoneNumbers.getPhoneNumbers(owner.teamId))).data;

async function offersTo(owner: Member, query: Record<string, string>) {
  const path = `${phoneNumbers.availablePhoneNumbers(owner.teamId)}?${new URLSearchParams(query)}`;
  return (await ask(owner, 'GET', path)).data;
}

/**
 * Type and country are the same for each claim, even for the British mobile number in the bundle
 * test. The missing bundle it is refused for therefore follows from the number, not from these two
 * fields.
 */
const claim = (owner: Member, ...numbers: string[]) =>
  ask(owner, 'POST', phoneNumbers.purchasePhoneNumbers(owner.teamId), {
    numbers,
    type: 'local',
    countryCode: 'US',
  });

/** Claims the first number on offer with these digits. */
async function claimOne(owner: Member, contains: string) {
  // Needs at least one match: with nothing on offer the destructuring throws and the test fails
  // here.
  const [{ phoneNumber }] = await offersTo(owner, { countryCode: 'US', type: 'local', contains });
  await claim(owner, phoneNumber);
  // Reads the number back from the team's list, because callers need its pnId, which the offer
  // isn't asked for. A failed claim gives undefined.
  return (await numbersOf(owner)).find(({ value }: { value: string }) => value === phoneNumber);
}

test('a number is found by its digits, claimed once, and on offer again when it is released', async () => {
  const [owner, rival] = [add('Owner'), add('Owner')];
  const search = { countryCode: 'US', type: 'local', contains: '*2125550' };
  // Two offers are kept: the first gets claimed, and the second shows what moves up in its place.
  const [first, second] = await offersTo(owner, search);
  expect(first).toMatchObject({ friendlyName: '+1 212 555 0100', location: 'New York, NY' });

  const lost = '+12125550149';
  // Four numbers go in and three answers come back, as the repeated first number is claimed and
  // answered once. The refusals of the other two don't undo its success.
  const { data } = await claim(owner, first.phoneNumber, first.phoneNumber, lost, '+12125550101');
  expect(data).toEqual([
    { phoneNumber: first.phoneNumber, status: 'success' },
    { phoneNumber: lost, status: 'error', errorMessage: 'another customer claiming it first' },
    { phoneNumber: '+12125550101', status: 'error', errorMessage: 'not being on offer any more' },
  ]);
  // Another team no longer sees the claimed number, so the former second one leads its list.
  // Claiming the hidden number by name fails as well.
  expect((await offersTo(rival, search))[0]).toEqual(second);
  expect((await claim(rival, first.phoneNumber)).data[0].status).toBe('error');

  const [{ pnId }] = await numbersOf(owner);
  const release = phoneNumbers.releasePhoneNumber(owner.teamId, pnId);
  expect((await ask(owner, 'DELETE', release)).status).toBe(204);
  // The same path again: a released number is gone for its former team, so the second release
  // finds nothing.
  expect((await ask(owner, 'DELETE', release)).code).toBe('phone_number_not_found');
  // The number returns to its old place at the front, and to a team that didn't release it.
  expect((await offersTo(rival, search))[0]).toEqual(first);
});

test('a member calls from a number and is called under it, until it is forwarded, taken back or the member leaves', async () => {
  const owner = add('Owner');
  const anna = add('Contributor', owner.teamId, 'Anna');
  const { pnId, value } = await claimOne(owner, '312');
  // Uses the claimed number unless told otherwise; the refusals at the end pass other ids.
  const assign = (accountId: string, twilioPhoneNumberSid = pnId) =>
    ask(owner, 'POST', phoneNumbers.assignPhoneNumber(owner.teamId), { accountId, twilioPhoneNumberSid });
  const setScope = (scope: string) =>
    ask(owner, 'POST', phoneNumbers.changePhoneNumberScope(owner.teamId), {
      scope,
      twilioPhoneNumberSid: pnId,
    });
  // Pairs what Anna can call from with how often the number is listed by noterraNumbers. Both have
  // to change together: [1, 1] while she holds the number, [0, 0] otherwise.
  const uses = async () => {
    const { phoneNumbers: own } = (await ask(anna, 'GET', dialer.getCallerId(owner.teamId))).data;
    return [own.length, noterraNumbers(store).filter((number) => number.value === value).length];
  };

  expect(await uses()).toEqual([0, 0]);
  expect((await assign(anna.accountId)).status).toBe(204);
  expect(await uses()).toEqual([1, 1]);
  // Forwarding takes the number out of both lists but keeps its assignment, since going back to
  // account restores [1, 1] without assigning it anew.
  await setScope('forwarded');
  expect(await uses()).toEqual([0, 0]);
  await setScope('account');
  expect(await uses()).toEqual([1, 1]);
  await ask(owner, 'DELETE', phoneNumbers.unassignPhoneNumber(owner.teamId, pnId));
  expect(await uses()).toEqual([0, 0]);

  // Assigned once more, so that there is something to give back when Anna leaves. The team keeps
  // the same pnId, now with no account.
  await assign(anna.accountId);
  await ask(owner, 'DELETE', members.deleteTeamMember(owner.teamId, anna.accountId));
  expect(await numbersOf(owner)).toMatchObject([{ pnId, accountId: null }]);

  const ben = add('Contributor', owner.teamId, 'Ben');
  await ask(owner, 'PATCH', members.updateTeamMember(owner.teamId, ben.accountId), { inactive: true });
  expect((await assign(ben.accountId)).code).toBe('member_suspended');
  const stranger = add('Owner');
  expect((await assign(stranger.accountId)).code).toBe('member_not_found');
  // A number of another team is reported as not found, just like one that doesn't exist.
  const { pnId: foreign } = await claimOne(stranger, '415');
  expect((await assign(owner.accountId, foreign)).code).toBe('phone_number_not_found');
  // Team and account are right here, so only the type callerId can be why this record is not found
  // for assignment.
  const own = store.insert(callerIds, {
    teamId: owner.teamId,
    accountId: owner.accountId,
    value: '+12025550143',
    type: 'callerId',
    scope: 'account',
  });
  expect((await assign(owner.accountId, own.$id)).code).toBe('phone_number_not_found');
});

test('some numbers wait for a bundle, which is filled in, put aside, submitted and approved', async () => {
  // Only Date is faked: real timers keep running for the requests that are awaited. The time
  // stands still until it is advanced, so a bundle can't be approved between two steps by chance.
  vi.useFakeTimers({ toFake: ['Date'] });
  const owner = add('Owner');
  const { teamId } = owner;
  const [{ phoneNumber }] = await offersTo(owner, { countryCode: 'GB', type: 'mobile' });
  expect((await claim(owner, phoneNumber)).data[0].errorMessage).toBe('a missing regulatory bundle');

  const start = (countryCode: string, phoneNumberType = 'mobile') =>
    ask(owner, 'PUT', compliance.initializeBundle(teamId), {
      countryCode,
      phoneNumberType,
      complianceRegulationEndUserType: 'business',
      statusNotificationEmail: 'support@noterra.example',
    });
  expect((await start('')).code).toBe('region_missing');
  // The name constructor is inherited by plain objects, so looking it up as a country could find
  // something. It has to be refused like any unknown country.
  expect((await start('constructor')).code).toBe('validation_error');
  // Needs no bundle and answers 204 without an inquiry. The British one is therefore the first in
  // the list that state reads.
  expect((await start('NZ', 'local')).status).toBe(204);
  const { inquiryId, inquirySessionToken: key } = (await start('GB')).data;
  expect((await start('GB')).code).toBe('bundle_already_exists');

  const answers = { name: 'Harbour <Ltd>', number: '12', street: 'Quay 1', town: 'E1 London' };
  const send = (fields: Record<string, string>) =>
    app.request(`/inquiries/${inquiryId}`, { method: 'POST', body: new URLSearchParams(fields) });
  // The answers are complete, so the wrong key alone is the reason for the 404.
  expect((await send({ ...answers, step: 'submit', key: 'guessed' })).status).toBe(404);
  // Saving accepts unfinished answers, while submitting the very same ones gives 400 and leaves
  // the bundle a draft.
  await send({ name: answers.name, step: 'save', key });
  expect((await send({ name: answers.name, step: 'submit', key })).status).toBe(400);
  const state = async () => (await ask(owner, 'GET', compliance.getRegulatoryBundles(teamId))).data[0];
  expect(await state()).toEqual({
    sid: inquiryId,
    friendlyName: 'United Kingdom - mobile business',
    status: 'draft',
  });

  const resume = () => ask(owner, 'GET', compliance.resumeRegulatoryBundle(teamId, inquiryId));
  const { data: resumed } = await resume();
  expect(resumed).toMatchObject({ inquiryId, inquirySessionToken: key });
  const page = await app.request(resumed.address);
  // The name was chosen with angle brackets to show that the page escapes what people typed.
  expect(await page.text()).toContain('Harbour &lt;Ltd&gt;');
  await send({ ...answers, step: 'submit', key });
  expect((await state()).status).toBe('pending-review');
  expect((await resume()).code).toBe('bundle_submitted');
  // Ten seconds on the faked clock are enough for approval; nothing but reading the state happens
  // in between. The claim refused at the start then succeeds.
  vi.advanceTimersByTime(10_000);
  expect((await state()).status).toBe('twilio-approved');
  expect((await claim(owner, phoneNumber)).data).toEqual([{ phoneNumber, status: 'success' }]);
});

test('the trust registration tells how it stands once it is submitted', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const owner = add('Owner');
  const register = () =>
    ask(owner, 'POST', compliance.configureCustomerProfile(owner.teamId), {
      notificationEmail: 'a@b.example',
    });
  const { inquiryId, inquirySessionToken: key } = (await register()).data;
  // Asking again before anything is submitted continues the same inquiry instead of opening a
  // second one.
  expect((await register()).data.inquiryId).toBe(inquiryId);
  const answers = { name: 'Harbour', number: '12', street: 'Quay 1', town: 'E1 London' };
  const body = new URLSearchParams({ ...answers, step: 'submit', key });
  await app.request(`/inquiries/${inquiryId}`, { method: 'POST', body });
  // The same request now reports progress: 202 with a text while approval is pending, 200 ten
  // seconds later.
  expect(await register()).toMatchObject({ status: 202, data: expect.stringContaining('not approved') });
  vi.advanceTimersByTime(10_000);
  expect(await register()).toMatchObject({ status: 200, data: {} });
});

test('nobody gets a seat that is not there, and whoever leaves gives theirs back', async () => {
  const owner = add('Owner');
  const { teamId } = owner;
  const [anna, ben] = [add('Contributor', teamId, 'Anna'), add('Contributor', teamId, 'Ben')];
  // A single seat makes the limit show with the second member.
  const { $id: subscriptionId } = store.insert(callingPackages, {
    teamId,
    subscriptionName: 'Unlimited',
    status: 'ACTIVE',
    isCurrent: true,
    totalLicenseCount: 1,
    price: 10,
    assignments: [],
  });
  const give = ({ accountId }: Member, caller = owner) =>
    ask(caller, 'POST', productSubscription.assignCallingPackage(teamId), { accountId, subscriptionId });
  const seats = async () =>
    (await ask(owner, 'GET', productSubscription.getCallingPackages(teamId))).data[0].assignedLicenseCount;

  expect((await give(anna)).status).toBe(204);
  // Giving a seat to someone who has it succeeds without taking another. Counted twice, it would
  // exceed the one seat or raise the count to 2.
  expect((await give(anna)).status).toBe(204);
  expect((await give(ben)).code).toBe('no_license_available');
  expect(await seats()).toBe(1);
  // The seat is freed by the member's leaving alone, with no separate request to take it back.
  await ask(owner, 'DELETE', members.deleteTeamMember(teamId, anna.accountId));
  expect(await seats()).toBe(0);
  expect((await give(ben)).status).toBe(204);
  const seat = { accountId: ben.accountId, subscriptionId };
  await ask(owner, 'DELETE', productSubscription.unAssignCallingPackage(teamId), seat);
  expect(await seats()).toBe(0);
  // A disabled assignment takes no seat.
  store.update(callingPackages, subscriptionId, {
    assignments: [{ scope: 'member', accountId: ben.accountId, isDisabled: true }],
  });
  expect(await seats()).toBe(0);
  // Ben's disabled assignment doesn't stand in the way of a new one, and only the new one counts.
  expect((await give(ben)).status).toBe(204);
  expect(await seats()).toBe(1);
  expect((await give(add('Owner'))).code).toBe('member_not_found');
  const stranger = add('Owner');
  // The stranger asks for their own team, where they are allowed to give seats, so the refusal
  // comes from the package belonging to another team.
  const path = productSubscription.assignCallingPackage(stranger.teamId);
  const foreign = { accountId: stranger.accountId, subscriptionId };
  expect((await ask(stranger, 'POST', path, foreign)).code).toBe('package_not_found');
});

test('billing knows a number that was just claimed, and shows the portal to whoever may change it', async () => {
  const owner = add('Owner');
  const { teamId } = owner;
  const read = (member: Member) => ask(member, 'GET', billing.voip(teamId));
  // Without a number or package there is nothing to bill, and the answer is null rather than an
  // empty subscription.
  expect((await read(owner)).data).toBeNull();
  await claimOne(owner, '206');
  expect((await read(owner)).data).toMatchObject({
    subscription: { billingTermFrequency: 'MONTH' },
    voipNumbers: [{ countryCode: 'US', region: 'United States', numberType: 'local', licenseCount: 1 }],
  });

  const used = async () => (await read(owner)).data.callingMinutesUsage.totalUsageAmount;
  expect(await used()).toBe('0.00');
  const call = { teamId, accountId: owner.accountId, fromNumber: '', toNumber: '', meetingId: null };
  // One inbound and one outbound call of 61 seconds come to 0.04 together.
  const ended = { callStatus: 'completed', callDuration: 61, tags: [], isOver: true };
  for (const callDirection of ['inbound', 'outbound'] as const) {
    store.insert(phoneCalls, {
      ...call,
      ...ended,
      callDirection,
      callTimestamp: new Date().toISOString(),
    });
  }
  expect(await used()).toBe('0.04');

  const address = (await ask(owner, 'POST', createBillingPortal(teamId))).data;
  expect(await (await app.request(address)).text()).toContain('Phone numbers, United States, local');
  const viewer = add('Viewer', teamId);
  // The order matters for the admin below: the two billing routes come first and answer 200, the
  // other three 403. A viewer is refused all five.
  const routes: [string, string][] = [
    ['GET', billing.voip(teamId)],
    ['POST', createBillingPortal(teamId)],
    ['GET', phoneNumbers.getPhoneNumbers(teamId)],
    ['GET', compliance.getRegulatoryBundles(teamId)],
    ['GET', productSubscription.getCallingPackages(teamId)],
  ];
  for (const [method, path] of routes) expect((await ask(viewer, method, path)).status).toBe(403);
  const admin = add('Admin', teamId);
  const allowed = await Promise.all(routes.map(([method, path]) => ask(admin, method, path)));
  expect(allowed.map(({ status }) => status)).toEqual([200, 200, 403, 403, 403]);
});

test('a call costs what it did when it was placed, whoever has a seat since then', async () => {
  // Month 5 is June, as months count from zero. A fixed time in the middle of a month keeps all
  // calls in the same month, whenever the test runs.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 5, 15) });
  const owner = add('Owner');
  const { teamId, accountId } = owner;
  await claimOne(owner, '512');
  const { $id: subscriptionId } = store.insert(callingPackages, {
    teamId,
    subscriptionName: 'Unlimited',
    status: 'ACTIVE',
    isCurrent: true,
    totalLicenseCount: 1,
    price: 10,
    assignments: [],
  });
  const seat = { accountId, subscriptionId };
  const { assignCallingPackage, unAssignCallingPackage } = productSubscription;
  const give = () => ask(owner, 'POST', assignCallingPackage(teamId), seat);
  const takeBack = () => ask(owner, 'DELETE', unAssignCallingPackage(teamId), seat);
  // The clock moves a second before and after the call. Otherwise the call and the seat changes
  // around it would share one timestamp, and nobody could tell which came first.
  const costAfterCall = async () => {
    vi.advanceTimersByTime(1000);
    const call = { teamId, accountId, fromNumber: '', toNumber: '', meetingId: null, tags: [] };
    const ended = { callStatus: 'completed', callDuration: 60, isOver: true };
    const callTimestamp = new Date().toISOString();
    store.insert(phoneCalls, { ...call, ...ended, callDirection: 'outbound', callTimestamp });
    vi.advanceTimersByTime(1000);
    return (await ask(owner, 'GET', billing.voip(teamId))).data.callingMinutesUsage.totalUsageAmount;
  };
  // The total grows by 0.02 for each call without a seat: 0.02, still 0.02 with the seat, 0.04
  // after it is taken back. Giving the seat again leaves 0.04, so earlier calls are not priced
  // anew.
  expect(await costAfterCall()).toBe('0.02');
  await give();
  expect(await costAfterCall()).toBe('0.02');
  await takeBack();
  expect(await costAfterCall()).toBe('0.04');
  await give();
  expect(await costAfterCall()).toBe('0.04');
});
