/** Name under which a member's bot joins calls. */
export const botNameOf = ({ name }: { name?: string }): string => `${name}'s Duzorodud`;
