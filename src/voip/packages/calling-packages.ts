import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import { useChange } from '../../core/change.ts';
import { voipBillingQuery } from '../billing.ts';

/** Whom a package covers: one member, or with the scope "team" everybody. */
export interface CallingPackageAssignment {
  scope: string;
  accountId?: string;
  /** Counts as absent. */
  isDisabled?: boolean;
}

/** A subscription for calls, whose seats are given to members. */
export interface CallingPackage {
  subscriptionId: string;
  subscriptionName: string;
  /** "ACTIVE", or anything else. */
  status: string;
  isCurrent: boolean;
  totalLicenseCount: number;
  assignedLicenseCount: number;
  assignments?: CallingPackageAssignment[];
}

const isInForce = (scope: string) => (assignment: CallingPackageAssignment) =>
  assignment.scope === scope && !assignment.isDisabled;

export const isTeamWide = ({ assignments = [] }: CallingPackage) => assignments.some(isInForce('team'));

/** Whether a seat of the package is the member's own. */
export const hasSeat = ({ assignments = [] }: CallingPackage, accountId: string) =>
  assignments.filter(isInForce('member')).some((assignment) => assignment.accountId === accountId);

export const isActive = ({ status }: CallingPackage) => status === 'ACTIVE';

export const seatsLeft = ({ totalLicenseCount, assignedLicenseCount }: CallingPackage) =>
  totalLicenseCount - assignedLicenseCount;

/** Each name once: a package that was ended and bought again is there twice. */
export const packageNames = (packages: readonly CallingPackage[]): string[] => [
  ...new Set(packages.map(({ subscriptionName }) => subscriptionName)),
];

/** The names of the packages that cover a member. */
export const packagesOf = (packages: readonly CallingPackage[], accountId: string): string[] =>
  packageNames(packages.filter((one) => isTeamWide(one) || hasSeat(one, accountId)));

const paths = endpoints.v1.teams.productSubscription;

export async function getCallingPackages({ teamId }: { teamId: string }) {
  return (await instance.get<ApiResponse<CallingPackage[]>>(paths.getCallingPackages(teamId))).data;
}

const callingPackagesQuery = (teamId?: string) =>
  queryOptions({
    queryKey: ['calling-packages', teamId],
    queryFn: teamId ? () => getCallingPackages({ teamId }) : skipToken,
    select: ({ data }) => data,
    // Whoever leaves the team gives their seats back.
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

export async function assignCallingPackage(request: SeatRequest) {
  await instance.post(paths.assignCallingPackage(request.teamId), toBody(request));
}

export async function unAssignCallingPackage(request: SeatRequest) {
  await instance.delete(paths.unAssignCallingPackage(request.teamId), { data: toBody(request) });
}

/** Whose calls a package covers uses none of the team's credit. */
const refresh = ({ teamId }: SeatRequest) => [
  callingPackagesQuery(teamId).queryKey,
  voipBillingQuery(teamId).queryKey,
];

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
