export interface Region {
  code: string;
  name: string;
  dialCode: string;
}

/** The signed-in account as the service sends it. */
export interface Account {
  $id: string;
  name?: string;
  email: string;
  emailVerification: boolean;
  /** When the account was made. */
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

/** The access token's payload, as the interface reads it without verifying the token. */
export interface AccessTokenClaims {
  accountId: string;
  /** The key of the environment that issued the token. */
  instance: string;
  /** By team id, the member's scopes in their short form. */
  teams: Record<string, { scopes: string[] }>;
}

export interface Team {
  $id: string;
  name: string;
}
