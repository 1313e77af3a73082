/*
 * Answers requests about the people in a team's tracking systems by turning stored records into
 * contacts. A lookup first resolves the requested id with `storedContactId`, then fetches that
 * record and converts it, while the search converts its matches only after cutting them to the
 * limit.
 */
import type { paths } from '../../src/core/api/paths.ts';
import { type Asks, answerJson, type Context } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import {
  requireTrackingRecord,
  searchTrackingRecords,
  storedContactId,
  toContact,
} from './tracking-system.ts';

type Paths = typeof paths.v1.teams.integrations;

const contactOf = (store: Store, teamId: string, contactId: string) =>
  toContact(requireTrackingRecord(store, teamId, contactId));

/** Contacts that match. The interface expects them, and the deal below, outside "data". */
export function searchContacts({
  store,
  params,
  query,
}: Context<Paths['contacts']['getContacts']> & Asks<'limit' | 'hint'>) {
  // A missing, zero or non-numeric limit comes out as 0 or NaN, so 5 holds instead.
  const limit = Number(query.get('limit')) || 5;
  const hint = query.get('hint') ?? '';
  const found = searchTrackingRecords(store, params.teamId, { types: ['candidate', 'contact'], hint });
  return answerJson({ deals: found.slice(0, limit).map(toContact) });
}

export const readDeal = ({ store, params }: Context<Paths['deals']['getDealById']>) =>
  answerJson({
    deal: contactOf(store, params.teamId, storedContactId(store, params.teamId, params.contactId)),
  });

/**
 * The contact is returned without a wrapping key, unlike the deal, and the `type` of the query
 * takes part in resolving the id.
 */
export const readContact = ({
  store,
  params,
  query,
}: Context<Paths['contacts']['getContact']> & Asks<'type'>) =>
  contactOf(store, params.teamId, storedContactId(store, params.teamId, params.contactId, query.get('type')));
