import type { SelectOption } from '../ui/select-option.ts';
import type { TeamIntegrations } from './team-integrations.ts';

/** Value that a connection needs. */
export interface ConnectionField {
  /** Name of the value in the request. */
  name: string;
  label: string;
  /** Text by default. Whatever grants access is a "password", which no form shows. */
  type?: 'password' | 'email' | 'select';
  isOptional?: boolean;
  /** Choices of a "select". */
  options?: readonly SelectOption[];
  initial?: string;
  placeholder?: string;
  /** Message when the value is missing. */
  missing?: string;
}

/** Part of an integration that is connected by itself, under a key of its own. */
export interface IntegrationPart {
  key: string;
  /** Whether the outside system asks the member on a page of its own to let Noterra in. */
  hasConsent?: boolean;
  /** Values that the member enters first. */
  fields: readonly ConnectionField[];
}

export interface CatalogEntry {
  name: string;
  description: string;
  /** Whether each member connects it alone, such as a calendar. Others are the team's. */
  isPersonal?: boolean;
  /** Parts of a meeting that a tracking system's records take besides its notes. */
  accepts?: readonly ('fields' | 'documents')[];
  /** False for a tracking system in which there is nothing to set up. */
  hasFlags?: false;
  /** Tag of the meetings that come from it. */
  tag?: SelectOption;
  /** The first part is the team's. A second one is each member's own, and waits for the first. */
  parts: readonly [IntegrationPart, ...IntegrationPart[]];
}

const KEY: ConnectionField = { name: 'apiKey', label: 'API Key', type: 'password' };
/** API key with its own texts, for systems that need nothing else. */
const API_KEY: ConnectionField = {
  ...KEY,
  placeholder: 'Enter API Key / Access Key',
  missing: 'API key is required',
};
const API_SECRET: ConnectionField = { name: 'apiSecret', label: 'API Secret', type: 'password' };
const USERNAME: ConnectionField = { name: 'username', label: 'Username' };
const PASSWORD: ConnectionField = { name: 'password', label: 'Password', type: 'password' };
/** Sign-in with its own texts, for systems that are connected by one. */
const LOGIN: readonly ConnectionField[] = [
  { ...USERNAME, placeholder: 'Enter username', missing: 'Username is required' },
  { ...PASSWORD, placeholder: 'Enter password', missing: 'Password is required' },
];
const CLIENT_ID: ConnectionField = { name: 'clientId', label: 'Client ID' };
const CLIENT_SECRET: ConnectionField = { name: 'clientSecret', label: 'Client Secret', type: 'password' };
const USER_ID: ConnectionField = { name: 'userId', label: 'User ID' };
const EMAIL: ConnectionField = { name: 'email', label: 'Email' };

const consent = (key: string, ...fields: ConnectionField[]): IntegrationPart => ({
  key,
  hasConsent: true,
  fields,
});
const values = (key: string, ...fields: ConnectionField[]): IntegrationPart => ({ key, fields });

/** All outside systems that can be connected, by purpose, with what each connection needs. */
const INTEGRATION_CATALOG = {
  tracking: [
    {
      name: 'Act',
      description: 'Contact management and marketing for small teams.',
      parts: [values('act', ...LOGIN, { name: 'databaseName', label: 'Database Name' })],
    },
    {
      name: 'Ashby',
      description: 'Applicant tracking, scheduling and analytics in one place.',
      parts: [values('ashby', API_KEY)],
    },
    {
      name: 'Bullhorn',
      description: 'Applicant tracking and CRM for staffing agencies.',
      accepts: ['fields', 'documents'],
      parts: [consent('bullhorn')],
    },
    {
      name: 'CATS (API Key)',
      description: 'Applicant tracking for agencies and in-house teams, connected by a key.',
      accepts: ['fields'],
      parts: [
        values('cats', KEY, {
          name: 'dataCenter',
          label: 'Data Center',
          type: 'select',
          options: [
            { label: 'United States of America (US)', value: 'US' },
            { label: 'Europe (NL)', value: 'NL' },
          ],
        }),
      ],
    },
    {
      name: 'CATS (OAuth)',
      description: 'Applicant tracking for agencies and in-house teams, connected by signing in.',
      accepts: ['fields'],
      parts: [consent('catsOauth')],
    },
    {
      name: 'Clockwork',
      description: 'Project and candidate management for executive search.',
      accepts: ['fields', 'documents'],
      parts: [
        values(
          'clockwork',
          API_KEY,
          API_SECRET,
          { name: 'firmServiceKey', label: 'Firm Service Key', type: 'password' },
          { name: 'firmName', label: 'Firm Name' },
        ),
      ],
    },
    {
      name: 'Close',
      description: 'A CRM with calling and e-mail built in.',
      parts: [consent('close')],
    },
    {
      name: 'Cluen',
      description: 'A database for executive search firms.',
      accepts: ['fields'],
      hasFlags: false,
      parts: [values('cluen', EMAIL)],
    },
    {
      name: 'Colleague 7',
      description: 'Recruitment software for agencies.',
      accepts: ['fields', 'documents'],
      parts: [values('colleague', { ...KEY, label: 'API Subscription Key' }, USER_ID)],
    },
    {
      name: 'Copper',
      description: 'A CRM that works beside your mail and calendar.',
      parts: [values('copper', API_KEY, { name: 'apiKeyEmail', label: 'API Key Email' })],
    },
    {
      name: 'Crelate',
      description: 'Applicant tracking and CRM for recruiting firms.',
      accepts: ['fields'],
      parts: [values('crelate', API_KEY)],
    },
    {
      name: 'Exelare',
      description: 'Recruiting software for staffing firms.',
      accepts: ['fields'],
      parts: [values('exelare', { name: 'companyId', label: 'Company ID' }, USERNAME, PASSWORD)],
    },
    {
      name: 'Ezekia',
      description: 'CRM and project management for executive search.',
      accepts: ['fields', 'documents'],
      parts: [values('ezekia', API_KEY)],
    },
    {
      name: 'Firefish',
      description: 'Recruitment CRM for agencies.',
      accepts: ['fields', 'documents'],
      parts: [values('firefish', CLIENT_ID, CLIENT_SECRET)],
    },
    {
      name: 'Greenhouse',
      description: 'Hiring software with structured interviews.',
      parts: [values('greenhouse', API_KEY)],
    },
    {
      name: 'Hubspot',
      description: 'A CRM for sales, marketing and service.',
      accepts: ['fields', 'documents'],
      parts: [consent('hubspot')],
    },
    {
      name: 'Invenias',
      description: 'Executive search software that works with your mail.',
      parts: [consent('invenias', { name: 'domain', label: 'Domain' }, CLIENT_ID, CLIENT_SECRET)],
    },
    {
      name: 'JobAdder',
      description: 'Applicant tracking and CRM for recruiters.',
      accepts: ['fields'],
      parts: [consent('jobAdder')],
    },
    {
      name: 'JobDiva',
      description: 'Staffing software with a large candidate search.',
      accepts: ['fields'],
      parts: [
        values('jobDiva', USERNAME, PASSWORD, CLIENT_ID, {
          name: 'apiUrl',
          label: 'API URL',
          type: 'select',
          options: [
            { label: 'jobdiva.com', value: 'https://api.jobdiva.com' },
            { label: 'jobdiva.co.uk', value: 'https://api.jobdiva.co.uk' },
          ],
          initial: 'https://api.jobdiva.com',
        }),
      ],
    },
    {
      name: 'Just Recruit',
      description: 'Recruitment software for agencies.',
      accepts: ['fields'],
      parts: [values('justRecruit', ...LOGIN)],
    },
    {
      name: 'Jobin',
      description: 'Applicant tracking and sourcing for recruiters.',
      accepts: ['documents'],
      parts: [values('jobin', API_KEY)],
    },
    {
      name: 'Lever',
      description: 'Applicant tracking that keeps in touch with candidates.',
      parts: [consent('lever')],
    },
    {
      name: 'Loxo',
      description: 'Applicant tracking, CRM and sourcing for recruiters.',
      accepts: ['fields', 'documents'],
      parts: [values('loxo', API_KEY, { name: 'agencySlug', label: 'Agency Slug' })],
    },
    {
      name: 'Manatal',
      description: 'Applicant tracking for agencies and in-house teams.',
      accepts: ['fields'],
      parts: [values('manatal', API_KEY)],
    },
    {
      name: 'PCRecruiter',
      description: 'Applicant tracking and CRM that can be shaped to a firm.',
      accepts: ['fields', 'documents'],
      parts: [
        values(
          'pcRecruiter',
          ...LOGIN,
          { name: 'databaseId', label: 'Database ID' },
          { name: 'twoFactorCode', label: 'TOTP Code', isOptional: true },
          { name: 'customDomain', label: 'Custom Domain', isOptional: true },
        ),
      ],
    },
    {
      name: 'Pipedrive',
      description: 'A CRM that follows deals from stage to stage.',
      parts: [consent('pipedrive')],
    },
    {
      name: 'Recruit CRM',
      description: 'Applicant tracking and CRM for recruitment agencies.',
      accepts: ['fields'],
      parts: [values('recruitCRM', API_KEY, { name: 'email', label: 'Login Email', type: 'email' })],
    },
    {
      name: 'RecruiterFlow',
      description: 'Applicant tracking and CRM for recruiting agencies.',
      accepts: ['fields', 'documents'],
      parts: [values('recruiterFlow', API_KEY)],
    },
    {
      name: 'Salesforce',
      description: 'A CRM for companies of every size.',
      accepts: ['fields'],
      parts: [
        consent('salesforce', {
          name: 'authEnvironmentUrl',
          label: 'Login URL',
          initial: 'https://login.salesforce.com',
        }),
      ],
    },
    {
      name: 'Salesloft',
      description: 'Outreach and pipeline for sales teams.',
      parts: [consent('salesloft')],
    },
    {
      name: 'Shortlists',
      description: 'Candidate lists that recruiters share with their clients.',
      parts: [values('shortlists', API_KEY)],
    },
    {
      name: 'Spott',
      description: 'Applicant tracking and CRM for recruitment firms.',
      parts: [values('spott', API_KEY)],
    },
    {
      name: 'Stardex',
      description: 'Candidate and project management for executive search.',
      accepts: ['fields'],
      parts: [values('stardex', API_KEY)],
    },
    {
      name: 'Teamtailor',
      description: 'Applicant tracking with career pages.',
      parts: [
        values('teamtailor', API_KEY, {
          name: 'loginEmail',
          label: 'Login Email (Optional)',
          type: 'email',
          isOptional: true,
        }),
      ],
    },
    {
      name: 'ThriveTRM',
      description: 'Relationships with talent for executive search.',
      parts: [values('thriveTRM', API_KEY)],
    },
    {
      name: 'Top Echelon',
      description: 'Recruiting software with a network of recruiters.',
      accepts: ['fields', 'documents'],
      parts: [consent('topEchelon')],
    },
    {
      name: 'TrackerRMS',
      description: 'Recruitment and staffing software in one system.',
      accepts: ['fields', 'documents'],
      hasFlags: false,
      parts: [
        values(
          'trackerRms',
          {
            name: 'region',
            label: 'Region',
            type: 'select',
            options: [
              { label: 'CA', value: 'ca' },
              { label: 'US', value: 'us' },
              { label: 'GL', value: 'gl' },
            ],
          },
          { name: 'apiAccessToken', label: 'API Access Token', type: 'password' },
          EMAIL,
        ),
      ],
    },
    {
      name: 'Vincere',
      description: 'Applicant tracking, CRM and analytics for agencies.',
      accepts: ['fields'],
      parts: [consent('vincere', { name: 'tenantId', label: 'Tenant ID' }, CLIENT_ID, KEY)],
    },
    {
      name: 'Zoho Recruit',
      description: 'Applicant tracking for agencies and in-house teams.',
      accepts: ['fields'],
      parts: [consent('zohoRecruit')],
    },
  ],
  communication: [
    {
      name: 'Google Calendar',
      description: 'Shows Noterra your meetings, so that it can join and record them.',
      isPersonal: true,
      tag: { value: 'google_calendar', label: 'Google Calendar' },
      parts: [consent('googleCalendar')],
    },
    {
      name: 'Microsoft Outlook',
      description: 'Shows Noterra your meetings, so that it can join and record them.',
      isPersonal: true,
      tag: { value: 'microsoft_outlook', label: 'Microsoft Outlook' },
      parts: [consent('microsoftOutlook')],
    },
    {
      name: 'Slack',
      description: 'Messages for teams, in channels.',
      parts: [consent('slack')],
    },
  ],
  voip: [
    {
      name: '3CX',
      description: 'A phone system for companies.',
      tag: { value: '3cx', label: '3CX' },
      parts: [
        values('threeCXTeam', { ...KEY, label: 'Passkey' }),
        values('threeCXMember', { name: 'email', label: 'Agent Email' }),
      ],
    },
    {
      name: '8x8 Work',
      description: 'Calls, meetings and messages for companies.',
      tag: { value: 'eightByEight', label: '8x8' },
      parts: [values('eightByEightTeam', KEY, API_SECRET), values('eightByEightMember', EMAIL)],
    },
    {
      name: 'Aircall',
      description: 'A phone system for sales and support.',
      tag: { value: 'aircall', label: 'Aircall' },
      parts: [consent('aircallTeam'), values('aircallMember', EMAIL)],
    },
    {
      name: 'CallMantra',
      description: 'Calling for recruiters.',
      tag: { value: 'callmantra', label: 'Call Mantra' },
      parts: [values('callMantra', USER_ID)],
    },
    {
      name: 'Dialpad',
      description: 'Calls, meetings and messages for companies.',
      tag: { value: 'dialpad', label: 'Dialpad' },
      parts: [consent('dialpad')],
    },
    {
      name: 'RingCentral',
      description: 'Calls, meetings and messages for companies.',
      tag: { value: 'ringCentral', label: 'RingCentral' },
      parts: [consent('ringCentral')],
    },
    {
      name: 'Ringover',
      description: 'A phone system for sales and recruiting.',
      tag: { value: 'ringover', label: 'Ringover' },
      parts: [
        values(
          'ringoverTeam',
          { ...KEY, label: 'Api Key' },
          { name: 'webhookToken', label: 'Webhook Token', type: 'password' },
        ),
        values('ringoverMember', EMAIL),
      ],
    },
    {
      name: 'Zoom Phone',
      description: 'Phone calls in Zoom.',
      tag: { value: 'zoomPhone', label: 'Zoom Phone' },
      parts: [consent('zoomPhone')],
    },
  ],
  video: [
    {
      name: 'Webex',
      description: 'Video meetings and webinars.',
      parts: [consent('webex')],
    },
    {
      name: 'Zoom Video',
      description: 'Video meetings in Zoom.',
      parts: [consent('zoomVideo')],
    },
  ],
  data: [
    {
      name: 'AWS S3',
      description: 'Storage for files, in buckets of your own.',
      parts: [
        values(
          'awsS3',
          { name: 'accessKeyId', label: 'Access Key ID' },
          { name: 'secretAccessKey', label: 'Secret Access Key', type: 'password' },
          { name: 'region', label: 'Region' },
          { name: 'bucketName', label: 'Bucket Name' },
        ),
      ],
    },
  ],
} satisfies Record<string, CatalogEntry[]>;

export type IntegrationCategory = keyof typeof INTEGRATION_CATALOG;

/** Names of the categories: above a section, and in an integration's row. */
export const INTEGRATION_CATEGORIES: Record<IntegrationCategory, { title: string; type: string }> = {
  tracking: { title: 'Tracking Systems', type: 'Tracking Systems' },
  communication: { title: 'Communication Integrations', type: 'Communication Integrations' },
  voip: { title: 'VOIP Integrations', type: 'VoIP' },
  video: { title: 'Video Conferencing Integrations', type: 'Video Conferencing Integrations' },
  data: { title: 'Data Integrations', type: 'Data Integrations' },
};

/** All integrations, each with its category. */
export const CATALOG_ENTRIES = Object.entries<CatalogEntry[]>(INTEGRATION_CATALOG).flatMap(
  ([category, entries]) => entries.map((entry) => ({ ...entry, category: category as IntegrationCategory })),
);

/** Name of an integration in addresses: "CATS (API Key)" is "cats-api-key". */
export const toSlug = (name: string) => name.toLowerCase().replace(/\s+/g, '-').replace(/[()]/g, '');

const PARTS = CATALOG_ENTRIES.flatMap(({ name, isPersonal = false, parts, ...entry }) =>
  parts.map((part, index) => ({
    ...entry,
    ...part,
    integration: name,
    isOfTeam: index === 0 && parts.length > 1,
    isOfMember: isPersonal || index > 0,
    /** Key of the team's part, without which the member's brings nothing. */
    teamKey: index > 0 ? parts[0].key : undefined,
  })),
);

/** Finds a connection's part by its key, with its integration and whose it is. */
export const findPart = (key: string) => PARTS.find((part) => part.key === key);

/** Name of the system behind a key, without the way in which it is connected: "CATS" for "CATS (API Key)". */
export const systemName = (key: string) => findPart(key)?.integration.replace(/ \(.*/, '') ?? key;

/** Keys of all connections, or of one category's. */
export const keysOf = (category?: IntegrationCategory): string[] =>
  PARTS.filter((part) => !category || part.category === category).map(({ key }) => key);

/** Integration keys of the calendars. Their category holds other systems too. */
export const calendarKeys = ['googleCalendar', 'microsoftOutlook'];

const keysThatAccept = (what: 'fields' | 'documents') =>
  PARTS.filter(({ accepts }) => accepts?.includes(what)).map(({ key }) => key);

/** Integration keys of the tracking systems whose fields can be shown and written. */
export const FIELDS_INTEGRATION_KEYS = keysThatAccept('fields');
/** Integration keys of the tracking systems that accept documents. */
export const DOCUMENT_PUBLISH_KEYS = keysThatAccept('documents');

/** Tags of meetings, each with the key of the connection from which a member's meetings come. */
export const INTEGRATION_TAGS = CATALOG_ENTRIES.flatMap(({ parts, tag }) =>
  tag ? [{ key: parts.at(-1)!.key, tag }] : [],
);

/**
 * Tags by which a team can filter its meetings: those of its calendars and calling systems. A chosen one stays while its
 * system is disconnected, so that people see what hides their meetings.
 */
export const findFilterTags = (
  integrations: TeamIntegrations | undefined,
  chosen: string[],
): SelectOption[] =>
  INTEGRATION_TAGS.filter(({ key, tag }) => integrations?.[key]?.connected || chosen.includes(tag.value)).map(
    ({ tag }) => tag,
  );
