import { DIAL_IN_NUMBERS } from './dial-in-numbers.ts';

const env = import.meta.env;

/** Settings of a build, from its VITE_… variables. */
export const settings = {
  /** Key by which the service knows the application. */
  appKey: env.VITE_APP_KEY ?? '00000000000000000000000000000000',
  serviceUrls: {
    /** Usually the service that hands out the page. */
    local: env.VITE_LOCAL_SERVICE_URL ?? globalThis.location?.origin,
    uat0: env.VITE_UAT0_SERVICE_URL ?? 'https://uat0.noterra.example',
    uat1: `${env.VITE_UAT1_SERVICE_HOST ?? 'https://uat1.noterra.example'}/middleware-public-api`,
    eastUs: env.VITE_EAST_US_SERVICE_URL ?? 'https://east-us.noterra.example',
    westEurope: `${env.VITE_WEST_EUROPE_SERVICE_HOST ?? 'https://west-europe.noterra.example'}/middleware-public-api`,
  },
  /** Beginning of the host names of the acceptance deployment's web form. */
  uatHostPrefix: env.VITE_UAT_HOST_PREFIX ?? 'app.uat0.',
  /** Address of the web application, for links that are made inside the desktop application. */
  appUrl: env.VITE_APP_URL ?? 'https://app.noterra.example',
  /** Static storage from which the desktop application updates itself. */
  updateBucketUrl: env.VITE_UPDATE_BUCKET_URL ?? 'https://releases.noterra.example',
  /** The maker's public web site, with the contact and the policy pages. */
  siteUrl: env.VITE_SITE_URL ?? 'https://noterra.example',
  /** Storage of the announcements that are played into recorded calls. */
  contentUrl: env.VITE_CONTENT_URL ?? 'https://content.noterra.example',
  /** Address of the help centre; without it no screen links to one. */
  helpCenterUrl: env.VITE_HELP_CENTER_URL ?? '',
  supportEmail: env.VITE_SUPPORT_EMAIL ?? 'support@noterra.example',
  /** Number that people see who are called from a team without numbers of its own. */
  defaultCallerId: env.VITE_DEFAULT_CALLER_ID ?? '+1 202 555 0100',
  dialInNumbers: {
    NA: env.VITE_DIAL_IN_NA ?? DIAL_IN_NUMBERS.NA,
    EU: env.VITE_DIAL_IN_EU ?? DIAL_IN_NUMBERS.EU,
    OC: env.VITE_DIAL_IN_OC ?? DIAL_IN_NUMBERS.OC,
  },
  /** Id of the browser extension in its store; without it nobody is asked to install one. */
  extensionId: env.VITE_EXTENSION_ID ?? '',
  /** Address of the extension's page in the store, without the id at its end. */
  extensionStoreUrl: env.VITE_EXTENSION_STORE_URL ?? 'https://extensions.noterra.example/noterra',
  /** Product analytics, announcements and the referral programme do nothing without their settings. */
  postHogKey: env.VITE_POSTHOG_KEY ?? '',
  postHogUrl: env.VITE_POSTHOG_URL ?? 'https://us.i.posthog.com',
  announcementWidgetUrl: env.VITE_ANNOUNCEMENT_WIDGET_URL ?? '',
  hasReferrals: env.VITE_REFERRALS === 'on',
} as const;
