import { array, object, string } from 'yup';
import type { paths } from '../../src/core/api/paths.ts';
import type { PhoneNumberPurchaseResult, TeamPhoneNumber } from '../../src/voip/numbers/phone-numbers.ts';
import { callerIds, isActiveMember, memberships, type StoredCallerId } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Asks, Context, Sends, TeamContext } from '../server/routing.ts';
import type { Store, Stored } from '../server/store.ts';
import { unneeded } from '../server/unneeded.ts';
import { mayHold } from './bundles.ts';
import { findOffer, searchOffers } from './offers.ts';

type Paths = typeof paths.v1.teams.phoneNumbers;
type NumberContext = Context<Paths['unassignPhoneNumber']>;

/** Numbers that a team owns; they are stored among its caller IDs. */
export const numbersOf = (store: Store, teamId: string) => store.find(callerIds, { teamId, type: 'native' });

const isClaimed = (store: Store, value: string) =>
  store.first(callerIds, { value, type: 'native' }) !== undefined;

function changeNumber(
  { store, params: { teamId } }: TeamContext,
  pnId: string,
  change: Partial<StoredCallerId>,
): void {
  findNumber(store, teamId, pnId);
  store.update(callerIds, pnId, change);
}

function findNumber(store: Store, teamId: string, pnId: string): StoredCallerId & Stored {
  const number = store.get(callerIds, pnId);
  if (number?.teamId !== teamId || number.type !== 'native') throw new Refusal(404, 'phone_number_not_found');
  return number;
}

/** Team's numbers, the last claimed first. */
export const listNumbers = ({ store, params }: TeamContext): TeamPhoneNumber[] =>
  numbersOf(store, params.teamId)
    .toReversed()
    .map(({ $id: pnId, value, accountId, scope }) => ({
      pnId,
      value,
      accountId,
      scope,
    }));

export function checkMember(store: Store, teamId: string, accountId: string): void {
  if (!store.first(memberships, { teamId, accountId })) throw new Refusal(404, 'member_not_found');
}

const anAssignment = object({ accountId: string().required(), twilioPhoneNumberSid: string().required() });

export async function assignNumber(context: TeamContext & Sends<typeof anAssignment>): Promise<void> {
  const { accountId, twilioPhoneNumberSid } = await context.body(anAssignment);
  const { store, params } = context;
  checkMember(store, params.teamId, accountId);
  if (!isActiveMember(store, { teamId: params.teamId, accountId }))
    throw new Refusal(409, 'member_suspended');
  changeNumber(context, twilioPhoneNumberSid, { accountId });
}

export const unassignNumber = (context: NumberContext) =>
  changeNumber(context, context.params.phoneNumberId, { accountId: null });

const aChange = object({
  scope: string().oneOf(['account', 'forwarded']).required(),
  twilioPhoneNumberSid: string().required(),
});

export async function changeScope(context: TeamContext & Sends<typeof aChange>): Promise<void> {
  const { scope, twilioPhoneNumberSid } = await context.body(aChange);
  changeNumber(context, twilioPhoneNumberSid, { scope });
}

export function releaseNumber({ store, params }: NumberContext): void {
  store.remove(callerIds, findNumber(store, params.teamId, params.phoneNumberId).$id);
}

/** Most numbers that the provider lists at once. */
const LONGEST_LIST = 50;

export const listOffers = ({ store, query }: TeamContext & Asks<'countryCode' | 'type' | 'contains'>) =>
  searchOffers(query.get('countryCode') ?? '', query.get('type'), query.get('contains') ?? '')
    .filter(({ phoneNumber }) => !isClaimed(store, phoneNumber))
    .slice(0, LONGEST_LIST);

/** Offers whose claim always fails, as if another team had been quicker. */
const LOST = /49$/;

/** Reason why the team can't have a number, in words that follow "skipped due to". */
function findObstacle(store: Store, teamId: string, phoneNumber: string): string | undefined {
  const offer = findOffer(phoneNumber);
  if (!offer || isClaimed(store, phoneNumber)) return 'not being on offer any more';
  if (!mayHold(store, teamId, offer)) return 'a missing regulatory bundle';
  return LOST.test(phoneNumber) ? 'another customer claiming it first' : undefined;
}

const someNumbers = object({
  numbers: array(string().required()).min(1).max(LONGEST_LIST).required(),
  ...unneeded('type', 'countryCode'),
});

export async function claimNumbers({
  store,
  params: { teamId },
  body,
}: TeamContext & Sends<typeof someNumbers>): Promise<PhoneNumberPurchaseResult[]> {
  const { numbers } = await body(someNumbers);
  return store.transaction(() =>
    [...new Set(numbers)].map((phoneNumber) => {
      const errorMessage = findObstacle(store, teamId, phoneNumber);
      if (errorMessage) return { phoneNumber, status: 'error', errorMessage };
      store.insert(callerIds, {
        teamId,
        accountId: null,
        value: phoneNumber,
        type: 'native',
        scope: 'account',
      });
      return { phoneNumber, status: 'success' };
    }),
  );
}
