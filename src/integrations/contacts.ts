import { skipToken, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { debounce } from '../ui/debounce.ts';

/** Record of the connected applicant-tracking system. */
export interface IntegrationContact {
  id: string;
  name: string;
  /** "candidate", "contact" or another kind, for which there is no name here. */
  type?: string;
  emails: string[];
  phoneNumbers: string[];
}

const TYPE_NAMES = new Map([
  ['contact', 'Contact'],
  ['candidate', 'Candidate'],
]);

function getContactTypeName({ type }: Pick<IntegrationContact, 'type'>): string | undefined {
  return TYPE_NAMES.get(type ?? '');
}

/** Formats a record as "Ada Byron (ada@example.com) - Candidate". */
function formatFullContact(contact: IntegrationContact, includeType: boolean): string {
  const typeName = includeType && getContactTypeName(contact);
  const type = typeName ? `- ${typeName}` : '';
  if (contact.name.includes('(')) return `${contact.name} ${type}`;
  const identifier = contact.emails?.[0] || contact.phoneNumbers?.[0];
  return `${contact.name} ${identifier ? `(${identifier})` : ''} ${type}`;
}

/** Options of a search result, with their kinds only where the list mixes them. */
export function formatContactList(contacts: IntegrationContact[]): { id: string; name: string }[] {
  const isMixed = ['candidate', 'contact'].every((type) => contacts.some((contact) => contact.type === type));
  return contacts.map((contact) => ({ id: contact.id, name: formatFullContact(contact, isMixed) }));
}

export async function getContacts(
  { teamId, limit, hint }: { teamId: string; limit: number; hint?: string },
  signal?: AbortSignal,
): Promise<{ data: IntegrationContact[] }> {
  const path = endpoints.v1.teams.integrations.contacts.getContacts(teamId);
  const { data } = await instance.get(path, {
    params: { limit, hint: hint || undefined },
    signal,
  });
  return { data: data.deals };
}

/** Looks up one record by its own id and its kind, as an outside link names it. */
export async function getContact({
  teamId,
  contactId,
  type,
}: {
  teamId: string;
  contactId: string;
  type?: string;
}): Promise<Partial<IntegrationContact>> {
  const path = endpoints.v1.teams.integrations.contacts.getContact(teamId, contactId);
  return (await instance.get(path, { params: { type } })).data.data;
}

async function getContactById(teamId: string, contactId: string): Promise<IntegrationContact> {
  const path = endpoints.v1.teams.integrations.deals.getDealById(teamId, contactId);
  return (await instance.get(path)).data.deal;
}

/** Record that a meeting is linked to, as its system knows it; undefined without one. */
export const useLinkedRecord = (teamId: string, contactId: string | null) =>
  useQuery({
    queryKey: ['contact', teamId, contactId],
    queryFn: contactId ? () => getContactById(teamId, contactId) : skipToken,
  });

/** Search for records, which every chooser of one uses. */
export function useContactSearch(teamId: string | undefined) {
  return useMemo(() => {
    const search = debounce(
      (hint: string, signal: AbortSignal) => getContacts({ teamId: teamId ?? '', limit: 5, hint }, signal),
      500,
    );
    return async (hint: string) => formatContactList((await search(hint)).data);
  }, [teamId]);
}
