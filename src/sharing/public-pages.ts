import { queryOptions } from '@tanstack/react-query';
import type { BrandingLayoutHtml } from '../branding/branding.ts';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { MEDIA_ADDRESS_STALE_MS } from '../meetings/recordings.ts';

/** An item as people outside the team see it. */
export interface PublicItem {
  $id: string;
  type: 'snippet' | 'document';
  /** Its title, or that it is gone. */
  nickname: string;
  mediaType?: 'audio' | 'video';
  /** Seconds. */
  duration?: number;
}

export interface PublicPage {
  referenceId: string;
  title: string;
  description: string;
  layoutId: string;
  datasources: PublicItem[];
}

export interface SharedPageIds {
  teamId: string;
  referenceId: string;
  token: string;
}

const { teams } = endpoints.v1;

/** A refused read with this header leaves the session of a member who looks at the page alone. */
const shareHeader = (token: string) => ({ headers: { 'X-SHARE-TOKEN': token } });

export const publicPageQuery = ({ teamId, referenceId, token }: SharedPageIds) =>
  queryOptions({
    queryKey: ['external-sharable-page', teamId, referenceId, token],
    queryFn: async () => {
      const path = teams.getExternalSharablepage(teamId, referenceId);
      return (await instance.get<PublicPage>(path, shareHeader(token))).data;
    },
  });

/** The header and footer of the team whose page it is. */
export const publicLayoutQuery = ({ teamId, referenceId, token }: SharedPageIds) =>
  queryOptions({
    queryKey: ['external-branding-layout', teamId, referenceId, token],
    queryFn: async () => {
      const path = teams.getExternalBrandingLayout(teamId, referenceId);
      return (await instance.get<BrandingLayoutHtml>(path, shareHeader(token))).data;
    },
  });

export const publicItemQuery = ({ teamId, referenceId, token }: SharedPageIds, itemId: string) =>
  queryOptions({
    queryKey: ['external-datasource', teamId, referenceId, itemId, token],
    queryFn: async () => {
      const path = teams.getExternalDatasourceUrl(teamId, referenceId, itemId, token);
      return (await instance.get<ApiResponse<string>>(path, shareHeader(token))).data.data;
    },
    staleTime: MEDIA_ADDRESS_STALE_MS,
  });

/** A picture of a video, as an address in this window. */
export const publicThumbnailQuery = ({ teamId, referenceId, token }: SharedPageIds, itemId: string) =>
  queryOptions({
    queryKey: ['external-thumbnail', teamId, referenceId, itemId],
    queryFn: async () => {
      const path = teams.getExternalThumbnail(teamId, referenceId, itemId);
      const { data } = await instance.get<Blob>(path, { responseType: 'blob', ...shareHeader(token) });
      return URL.createObjectURL(data);
    },
    staleTime: Number.POSITIVE_INFINITY,
  });
