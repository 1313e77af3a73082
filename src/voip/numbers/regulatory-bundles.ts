import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import { formatErrorCode, formatErrorMessage } from '../../core/api/error-texts.ts';
import { useChange } from '../../core/change.ts';
import { settings } from '../../core/settings.ts';
import type { NumberType } from './regions.ts';

/** Identity and address details, filed with the provider; some countries activate no numbers without them. */
export interface RegulatoryBundle {
  sid: string;
  /** The country's name, a hyphen, the number type and the end-user type. */
  friendlyName: string;
  /** State of the review, in the provider's words. */
  status:
    | 'draft'
    | 'twilio-rejected'
    | 'pending-review'
    | 'in-review'
    | 'twilio-approved'
    | 'provisionally-approved';
}

/** Id and key with which the provider's form opens one filing. */
export interface ComplianceInquiry {
  inquiryId: string;
  inquirySessionToken: string;
  /** Address of the form, where the local service stands for the provider. */
  address?: string;
}

const paths = endpoints.v1.teams.phoneNumbers.regulatoryCompliance;

const isInquiry = (data: unknown): data is ComplianceInquiry => {
  const { inquiryId, inquirySessionToken } = (data ?? {}) as Partial<ComplianceInquiry>;
  return Boolean(inquiryId && inquirySessionToken);
};

/** The inquiry in an answer; undefined when there is nothing to fill in. */
const toInquiry = (data: unknown) => (isInquiry(data) ? data : undefined);

async function getRegulatoryBundles({ teamId }: { teamId: string }) {
  return (await instance.get(paths.getRegulatoryBundles(teamId))).data;
}

const regulatoryBundlesQuery = (teamId?: string) =>
  queryOptions({
    queryKey: ['regulatory-bundles', teamId],
    queryFn: teamId ? () => getRegulatoryBundles({ teamId }) : skipToken,
    select: ({ data }) => data,
    gcTime: 0,
  });

export const isUnderReview = ({ status }: RegulatoryBundle) =>
  ['pending-review', 'in-review'].includes(status);

const FOLLOW_MS = 5000;

/** The team's bundles. With `isFollowed` they are read again until no review is pending. */
export const useGetRegulatoryBundle = (teamId: string, { isFollowed = false } = {}) =>
  useQuery({
    ...regulatoryBundlesQuery(teamId),
    refetchInterval: ({ state }) => isFollowed && state.data?.data.some(isUnderReview) && FOLLOW_MS,
  });

async function resumeRegulatoryBundle({ teamId, sid }: { teamId: string; sid: string }) {
  return toInquiry((await instance.get(paths.resumeRegulatoryBundle(teamId, sid))).data.data);
}

/** What a bundle is for. */
export interface NewBundle {
  countryCode: string;
  phoneNumberType: NumberType;
  complianceRegulationEndUserType: 'business' | 'individual';
}

/** Starts a bundle; status 204 means that this region and type need none. */
async function initializeBundle({ teamId, ...bundle }: NewBundle & { teamId: string }) {
  const { status, data } = await instance.put(paths.initializeBundle(teamId), {
    ...bundle,
    statusNotificationEmail: settings.supportEmail,
  });
  return { status, inquiry: toInquiry(data?.data) };
}

interface RegistrationRequest {
  teamId: string;
  notificationEmail: string;
}

/** Starts or continues the team's trust registration, or returns a message with its state. */
async function configureCustomerProfile({ teamId, notificationEmail }: RegistrationRequest) {
  const path = paths.configureCustomerProfile(teamId);
  const { status, data } = await instance.post(path, { notificationEmail });
  return { status, inquiry: toInquiry(data.data), message: typeof data.data === 'string' ? data.data : '' };
}

export const useResumeRegulatoryBundle = () => useChange(resumeRegulatoryBundle);

export const useInitializeBundle = () =>
  useChange(initializeBundle, {
    failure: (reason) =>
      reason.message.includes('bundle_already_exists')
        ? formatErrorCode('bundle_already_exists')
        : formatErrorMessage(reason),
    refresh: ({ teamId }) => [regulatoryBundlesQuery(teamId).queryKey],
  });

export const useConfigureCustomerProfiles = () => useChange(configureCustomerProfile);

/** Words before "approved" that mean that the approval is denied or still to come. */
const NO_APPROVAL =
  /\b(?:not|never|no|cannot|without|until|once|when|if|before|after|unless|will|be|being)\b|n['’]t\b/i;

/** Whether a message about a filing says that it has been approved. */
export const tellsApproval = (message: string): boolean =>
  message.split(/[.!?;]/).some((sentence) => {
    const [before = '', ...after] = sentence.split(/\bapproved\b/i);
    return after.length > 0 && !NO_APPROVAL.test(before);
  });
