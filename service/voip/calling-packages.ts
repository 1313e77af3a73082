import { object, string } from 'yup';
import type { CallingPackage, CallingPackageAssignment } from '../../src/voip/packages/calling-packages.ts';
import { memberships } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Sends, TeamContext } from '../server/routing.ts';
import { kind, type Store, type Stored } from '../server/store.ts';
import { checkMember } from './phone-numbers.ts';

interface StoredPackage
  extends Pick<CallingPackage, 'subscriptionName' | 'status' | 'isCurrent' | 'totalLicenseCount'> {
  teamId: string;
  /** Price of one seat for a month, in dollars. */
  price: number;
  assignments: Assignment[];
}

/** Assignment with the time for which it holds. One that has ended stays, disabled, for the bill. */
interface Assignment extends CallingPackageAssignment {
  since?: string;
  until?: string;
}

export const callingPackages = kind<StoredPackage>('calling-packages');

/** Assignments that have an effect: disabled ones take no seat. */
const assignmentsInForce = ({ assignments }: StoredPackage) =>
  assignments.filter(({ isDisabled }) => !isDisabled);

/** Times in which the package pays for its members' calls. */
export const paidTimes = ({
  assignments,
}: StoredPackage): Pick<Assignment, 'accountId' | 'since' | 'until'>[] =>
  assignments
    .filter(({ until, isDisabled }) => until || !isDisabled)
    .map(({ accountId, since, until }) => ({ accountId, since, until }));

const isTeamWide = (one: StoredPackage) => assignmentsInForce(one).some(({ scope }) => scope === 'team');

/** Number of members who have a seat. */
const countSeats = (store: Store, one: StoredPackage) =>
  isTeamWide(one) ? store.find(memberships, { teamId: one.teamId }).length : assignmentsInForce(one).length;

export const listPackages = ({ store, params: { teamId } }: TeamContext): CallingPackage[] =>
  store.find(callingPackages, { teamId }).map((one) => ({
    subscriptionId: one.$id,
    subscriptionName: one.subscriptionName,
    status: one.status,
    isCurrent: one.isCurrent,
    totalLicenseCount: isTeamWide(one) ? countSeats(store, one) : one.totalLicenseCount,
    assignedLicenseCount: countSeats(store, one),
    assignments: assignmentsInForce(one),
  }));

const aSeat = object({ accountId: string().required(), subscriptionId: string().required() });

/** Route that changes one member's seat of one package, in a single transaction. */
const seatChange =
  (change: (one: StoredPackage & Stored, accountId: string) => Assignment[]) =>
  async ({ store, params: { teamId }, body }: TeamContext & Sends<typeof aSeat>): Promise<void> => {
    const { accountId, subscriptionId } = await body(aSeat);
    checkMember(store, teamId, accountId);
    store.transaction(() => {
      const one = store.get(callingPackages, subscriptionId);
      if (one?.teamId !== teamId) throw new Refusal(404, 'package_not_found');
      store.update(callingPackages, subscriptionId, { assignments: change(one, accountId) });
    });
  };

const now = () => new Date().toISOString();

const endSeat = (assignments: Assignment[], accountId: string): Assignment[] =>
  assignments.map((seat) =>
    seat.accountId === accountId && !seat.isDisabled ? { ...seat, isDisabled: true, until: now() } : seat,
  );

export const giveSeat = seatChange((one, accountId) => {
  const { assignments, status, isCurrent, totalLicenseCount } = one;
  const taken = assignmentsInForce(one);
  if (isTeamWide(one) || taken.some((seat) => seat.accountId === accountId)) return assignments;
  if (status !== 'ACTIVE' || !isCurrent) throw new Refusal(409, 'package_inactive');
  if (taken.length >= totalLicenseCount) throw new Refusal(409, 'no_license_available');
  return [...assignments, { scope: 'member', accountId, since: now() }];
});

export const takeSeat = seatChange(({ assignments }, accountId) => endSeat(assignments, accountId));

/** Frees the seats of a member who leaves the team. */
export function freeSeats(store: Store, teamId: string, accountId: string): void {
  for (const { $id, assignments } of store.find(callingPackages, { teamId })) {
    store.update(callingPackages, $id, { assignments: endSeat(assignments, accountId) });
  }
}
