import { createFilterStore } from '../../core/filter-store.ts';
import type { PersonSortOrder } from '../persons.ts';

interface PeopleFilters {
  /** What is searched for. */
  description: string;
  /** The types of persons; none means all. */
  tag: string[];
  orderBy: PersonSortOrder;
}

const INITIAL_FILTERS: PeopleFilters = { description: '', tag: [], orderBy: 'RELEVANCE' };

/** What the member narrowed the list of persons to. */
export const usePeopleStore = createFilterStore('people', INITIAL_FILTERS);
