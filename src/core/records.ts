export interface Region {
  code: string;
  name: string;
  dialCode: string;
}

/** Signed-in account, as the service sends it. */
export interface Account {
  $id: string;
  name?: string;
  email: string;
  emailVerification: boolean;
  /** Time at which the account was made. */
  registration: string;
  passwordUpdate?: string;
  /** Present when the member's calls go through Telnyx. */
  telnyx?: unknown;
  prefs: {
    defaultRegion?: Region;
    onboardingRegionSet?: boolean;
    onboardingPasswordReset?: boolean;
  };
}

/** Payload of the access token, which the interface reads without verifying it. */
export interface AccessTokenClaims {
  accountId: string;
  /** Key of the environment that issued the token. */
  instance: string;
  /** The member's scopes in their short form, by team id. */
  teams: Record<string, { scopes: string[] }>;
}

export interface Team {
  $id: string;
  name: string;
}
