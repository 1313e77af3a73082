/** Completes short ids of older meetings and teams, which screen addresses may have, for the service. */
export const formatNewIds = (id: string) => (id.length < 24 ? `0000${id}` : id);
