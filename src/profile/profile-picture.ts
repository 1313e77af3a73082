import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';

/** A local address of the member's picture; empty if there is none. */
async function getProfilePicture(accountId: string): Promise<string> {
  const path = endpoints.v1.accounts.getProfilePicture(accountId);
  const { data } = await instance.get(path, { responseType: 'blob' });
  return data.size > 0 ? URL.createObjectURL(data) : '';
}

/** Beginning of the query keys of members' pictures. */
export const profilePictureKey = ['profile-picture'];

const profilePictureQuery = (accountId?: string) =>
  queryOptions({
    queryKey: [...profilePictureKey, accountId],
    queryFn: accountId ? () => getProfilePicture(accountId) : skipToken,
  });

export const useProfilePicture = (accountId?: string) => useQuery(profilePictureQuery(accountId));
