/**
 * Completes the short ids of older meetings and teams in screen addresses: the service has them with a
 * prefix.
 */
export const formatNewIds = (id: string) => (id.length < 24 ? `0000${id}` : id);
