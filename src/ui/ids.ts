/** Screen addresses may carry short ids of older meetings and teams; the service knows them with a prefix. */
export const formatNewIds = (id: string) => (id.length < 24 ? `0000${id}` : id);
