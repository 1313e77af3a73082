import { queryOptions } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { FRESH_ADDRESS } from '../meetings/recordings.ts';
import type { LayoutId } from './page-tables.ts';

/** An item as people outside the team see it. */
export interface ExternalItem {
  $id: string;
  type: 'snippet' | 'document';
  /** The item's title, or `UNAVAILABLE`. */
  nickname: string;
  mediaType?: 'audio' | 'video';
  /** Seconds. */
  duration?: number;
}

export interface ExternalPage {
  referenceId: string;
  title: string;
  description: string;
  layoutId: LayoutId;
  datasources: ExternalItem[];
}

export interface SharedPageIds {
  teamId: string;
  referenceId: string;
  token: string;
}

const { teams } = endpoints.v1;

/** Header with the link's token. A refused read with it doesn't end the session of a member who looks on. */
const shareHeader = (token: string) => ({ headers: { 'X-SHARE-TOKEN': token } });

export const externalPageQuery = ({ teamId, referenceId, token }: SharedPageIds) =>
  queryOptions({
    queryKey: ['external-sharable-page', teamId, referenceId, token],
    queryFn: async () => {
      const path = teams.getExternalSharablepage(teamId, referenceId);
      return (await instance.get(path, shareHeader(token))).data;
    },
  });

/** Header and footer of the team that shares the page. */
export const externalLayoutQuery = ({ teamId, referenceId, token }: SharedPageIds) =>
  queryOptions({
    queryKey: ['external-branding-layout', teamId, referenceId, token],
    queryFn: async () => {
      const path = teams.getExternalBrandingLayout(teamId, referenceId);
      return (await instance.get(path, shareHeader(token))).data;
    },
  });

export const externalItemQuery = ({ teamId, referenceId, token }: SharedPageIds, itemId: string) =>
  queryOptions({
    queryKey: ['external-datasource', teamId, referenceId, itemId, token],
    queryFn: async () => {
      const path = teams.getExternalDatasourceUrl(teamId, referenceId, itemId, token);
      return (await instance.get(path, shareHeader(token))).data.data;
    },
    ...FRESH_ADDRESS,
  });

/** A video's thumbnail, as an object URL of this window. */
export const externalThumbnailQuery = ({ teamId, referenceId, token }: SharedPageIds, itemId: string) =>
  queryOptions({
    queryKey: ['external-thumbnail', teamId, referenceId, itemId],
    queryFn: async () => {
      const path = teams.getExternalThumbnail(teamId, referenceId, itemId);
      const { data } = await instance.get(path, { responseType: 'blob', ...shareHeader(token) });
      return URL.createObjectURL(data);
    },
    staleTime: Number.POSITIVE_INFINITY,
  });
