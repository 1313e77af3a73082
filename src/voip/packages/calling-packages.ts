import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import { useChange } from '../../core/change.ts';

/** The right to use a package, of one member or, with the scope "team", of everybody. */
export interface CallingPackageAssignment {
  scope: 'team' | 'member';
  accountId?: string;
  /** A disabled assignment has no effect. */
  isDisabled?: boolean;
}

/** A subscription for calls; its seats are assigned to members. */
export interface CallingPackage {
  subscriptionId: string;
  subscriptionName: string;
  status: 'ACTIVE' | 'CANCELED';
  isCurrent: boolean;
  totalLicenseCount: number;
  assignedLicenseCount: number;
  assignments?: CallingPackageAssignment[];
}

const isInForce = (scope: CallingPackageAssignment['scope']) => (assignment: CallingPackageAssignment) =>
  assignment.scope === scope && !assignment.isDisabled;

export const isTeamWide = ({ assignments = [] }: CallingPackage) => assignments.some(isInForce('team'));

/** Whether the member has a seat of the package. */
export const hasSeat = ({ assignments = [] }: CallingPackage, accountId: string) =>
  assignments.filter(isInForce('member')).some((assignment) => assignment.accountId === accountId);

export const isActive = ({ status }: CallingPackage) => status === 'ACTIVE';

export const seatsLeft = ({ totalLicenseCount, assignedLicenseCount }: CallingPackage) =>
  totalLicenseCount - assignedLicenseCount;

/** Names of the packages, each once: a package that was ended and bought again is listed twice. */
export const packageNames = (packages: readonly CallingPackage[]): string[] => [
  ...new Set(packages.map(({ subscriptionName }) => subscriptionName)),
];

/** The names of the packages that cover a member. */
export const packagesOf = (packages: readonly CallingPackage[], accountId: string): string[] =>
  packageNames(packages.filter((one) => isTeamWide(one) || hasSeat(one, accountId)));

const paths = endpoints.v1.teams.productSubscription;

async function getCallingPackages({ teamId }: { teamId: string }) {
  return (await instance.get(paths.getCallingPackages(teamId))).data;
}

const callingPackagesQuery = (teamId?: string) =>
  queryOptions({
    queryKey: ['calling-packages', teamId],
    queryFn: teamId ? () => getCallingPackages({ teamId }) : skipToken,
    select: ({ data }) => data,
    // The seats of members who have left the team are free again.
    refetchOnMount: 'always',
  });

export const useCallingPackages = (teamId?: string) => useQuery(callingPackagesQuery(teamId));

interface SeatRequest {
  teamId: string;
  accountId: string;
  callingPackage: CallingPackage;
}

const toBody = ({ accountId, callingPackage: { subscriptionId } }: SeatRequest) => ({
  accountId,
  subscriptionId,
});

async function assignCallingPackage(request: SeatRequest) {
  await instance.post(paths.assignCallingPackage(request.teamId), toBody(request));
}

async function unAssignCallingPackage(request: SeatRequest) {
  await instance.delete(paths.unAssignCallingPackage(request.teamId), { data: toBody(request) });
}

const refresh = ({ teamId }: SeatRequest) => [callingPackagesQuery(teamId).queryKey];

export const useAssignCallingPackage = () =>
  useChange(assignCallingPackage, {
    success: ({ callingPackage }) => `${callingPackage.subscriptionName} Package assigned successfully`,
    refresh,
  });

export const useUnAssignCallingPackage = () =>
  useChange(unAssignCallingPackage, {
    success: ({ callingPackage }) => `${callingPackage.subscriptionName} Package revoked successfully`,
    refresh,
  });
