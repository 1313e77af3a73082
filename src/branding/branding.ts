import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import type { ChangedMeanwhile } from '../ui/typed-text/changed-meanwhile.ts';
import type { FooterTemplate, HeaderTemplate } from './branding-tables.ts';

/** Element of the header or footer: a text, or a picture as a data address. */
export interface FieldConfig {
  isEnabled: boolean;
  value: string | null;
}

interface Look {
  /** Colour such as "#aabbcc". */
  color: string | null;
  fontColor: string | null;
  font: string | null;
}

type HeaderElement = 'logoImage' | 'headerImage' | 'tagline' | 'caption' | 'email' | 'phoneNumber';
type FooterElement = 'tagline' | 'address' | 'copyright' | 'instagram' | 'linkedIn' | 'xTwitter';

type HeaderConfig = Record<HeaderElement, FieldConfig> & Look & { templateId: HeaderTemplate | null };
type FooterConfig = Record<FooterElement, FieldConfig> & Look & { templateId: FooterTemplate | null };

/** Look of the team's pages and documents for its clients. */
export interface DocumentBrandingConfig {
  isEnabled: boolean;
  header: HeaderConfig;
  footer: FooterConfig;
  miscellaneous: Record<'documentBgColor' | 'headingFont' | 'bodyFont' | 'bodyFontColor', string | null>;
}

/** Branding as it is stored. A team that has only switched it on or off has nothing but `isEnabled`. */
export type StoredBranding = Partial<DocumentBrandingConfig> & { isEnabled: boolean };

/** Colours and fonts of the team's documents. */
export interface DocumentLook {
  background: string;
  color: string;
  font: string;
  headingFont: string;
}

/** Header and footer as HTML documents; absent where there is nothing to show. */
export interface BrandingLayoutHtml {
  header?: string;
  footer?: string;
  document?: DocumentLook;
}

const { teams } = endpoints.v1;

async function getDocumentBrandingConfig(teamId: string): Promise<StoredBranding | null> {
  const path = teams.getDocumentBrandingConfig(teamId);
  return (await instance.get(path)).data.data;
}

export const brandingQuery = (teamId?: string) =>
  queryOptions({
    queryKey: ['document-branding', teamId],
    queryFn: teamId ? () => getDocumentBrandingConfig(teamId) : skipToken,
  });

interface BrandingChange {
  teamId: string;
  /** With `isEnabled` alone all else stays as it was. */
  data: StoredBranding;
}

async function updateDocumentBrandingConfig({ teamId, data }: BrandingChange): Promise<void> {
  await instance.put(teams.updateDocumentBrandingConfig(teamId), data);
}

interface BrandingEdit {
  teamId: string;
  /** Gives the new branding for the one that is stored now, which a colleague may have changed. */
  change: (now: StoredBranding | null, refusal?: ChangedMeanwhile) => DocumentBrandingConfig;
}

async function editDocumentBranding(
  { teamId, change }: BrandingEdit,
  refusal?: ChangedMeanwhile,
): Promise<void> {
  await changeStored(async (unlessOvertaken) => {
    const data = change(await getDocumentBrandingConfig(teamId), refusal);
    await instance.put(teams.updateDocumentBrandingConfig(teamId), data, unlessOvertaken);
  });
}

const layoutKey = (teamId: string) => ['branding-layout', teamId];

const told = {
  success: 'Document branding configuration has been updated',
  failure: 'Error updating document branding configuration',
  refresh: ({ teamId }: { teamId: string }) => [brandingQuery(teamId).queryKey, layoutKey(teamId)],
};

export const useUpdateDocumentBrandingConfig = () =>
  useChange(updateDocumentBrandingConfig, { ...told, inTurn: 'branding' });
export const useEditDocumentBranding = () => useChange(editDocumentBranding, told);

/** Sample document as clients would get it with this branding, as HTML. Nothing is stored. */
export async function getDocumentBrandingPreview(
  teamId: string,
  branding: DocumentBrandingConfig,
  signal?: AbortSignal,
): Promise<string> {
  const path = teams.getDocumentBrandingPreview(teamId);
  return (await instance.post(path, branding, { signal, responseType: 'text' })).data;
}

/** Header and footer that frame the team's pages. */
export const useBrandingLayout = (teamId: string) =>
  useQuery({
    queryKey: layoutKey(teamId),
    queryFn: async () => (await instance.get(teams.getBrandingLayout(teamId))).data,
  });
