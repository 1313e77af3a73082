import { createFilterStore } from '../../core/filter-store.ts';
import type { PersonSortOrder } from '../persons.ts';

interface PeopleFilters {
  /** Text that is searched for. */
  description: string;
  /** Types of persons; an empty list stands for all. */
  tag: string[];
  orderBy: PersonSortOrder;
}

const INITIAL_FILTERS: PeopleFilters = { description: '', tag: [], orderBy: 'RELEVANCE' };

/** Search, filters and order of the list of persons. */
export const usePeopleStore = createFilterStore('people', INITIAL_FILTERS);
