import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import type { AxiosRequestConfig } from 'axios';
import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { type ChangeOptions, useChange } from '../core/change.ts';

/** A name or term that transcripts should get right. */
export interface VocabularyEntry {
  term: string;
  /** Added by a member. */
  isManual?: boolean;
}

/** A correct spelling, and the wrong ones that it replaces in transcripts. */
export interface CustomSpelling {
  to: string;
  from: string[];
}

const { teams } = endpoints.v1;

/** A team's list, which the service reads and stores only as a whole. */
export interface TeamList<Entry> {
  queryKey: string;
  read: (teamId: string) => Promise<Entry[]>;
  write: (teamId: string, entries: Entry[], options: AxiosRequestConfig) => Promise<unknown>;
}

export const VOCABULARY: TeamList<VocabularyEntry> = {
  queryKey: 'vocabulary-list',
  read: async (teamId) => (await instance.get(teams.getVocabularyList(teamId))).data.data,
  write: (teamId, entries, options) => instance.put(teams.setVocabularyList(teamId), entries, options),
};

export const SPELLINGS: TeamList<CustomSpelling> = {
  queryKey: 'custom-spellings',
  read: async (teamId) => (await instance.get(teams.getCustomSpellings(teamId))).data.data,
  write: (teamId, customSpellings, options) =>
    instance.put(teams.setCustomSpellings(teamId), { customSpellings }, options),
};

export const useTeamList = <Entry>({ queryKey, read }: TeamList<Entry>, teamId?: string) =>
  useQuery(
    queryOptions({
      queryKey: [queryKey, teamId],
      queryFn: teamId ? () => read(teamId) : skipToken,
      refetchOnWindowFocus: true,
    }),
  );

interface ListChange<Entry> {
  teamId: string;
  /** Makes the new list from the one that is stored just then. */
  change: (entries: Entry[]) => Entry[];
}

/** Changes a team's list. Changes wait for each other, and each one reads the list afresh. */
export function useChangeTeamList<Entry>(
  list: TeamList<Entry>,
  options: Pick<ChangeOptions<ListChange<Entry>>, 'success' | 'severity' | 'showsError'>,
) {
  const send = ({ teamId, change }: ListChange<Entry>) =>
    changeStored(async (unlessOvertaken) =>
      list.write(teamId, change(await list.read(teamId)), unlessOvertaken),
    );
  return useChange(send, {
    ...options,
    inTurn: list.queryKey,
    refresh: ({ teamId }) => [[list.queryKey, teamId]],
  });
}
