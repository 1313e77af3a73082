/** Turns a connection form's values into what the service expects for the outside system. */
export function toKeyRequest(type: string, values: Record<string, string>) {
  const { apiKey = '', ...extras } = values;
  if (type === 'act') {
    const { username, password, ...others } = extras;
    return { type, apiKey: toBase64(`${username}:${password}`), extras: others };
  }
  if (type === 'pcRecruiter') {
    const { twoFactorCode, ...others } = extras;
    const secondFactor = { twoFactorCode, twoFactorMethod: 'AUTHENTICATOR', appId: 'PCR9' };
    return { type, apiKey, extras: twoFactorCode ? { ...others, ...secondFactor } : others };
  }
  return { type, apiKey, extras };
}

function toBase64(text: string): string {
  try {
    return btoa(text);
  } catch {
    throw new Error('credentials_not_encodable');
  }
}
