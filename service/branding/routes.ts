/*
 * Stores one branding per team and offers it in three forms: as saved, as a preview of what was
 * sent, and as the finished layout. Bodies are checked against one schema, in which each part may
 * be missing. Saving passes on just the parts that came, so the page can send the switch without
 * the rest. The preview renders its body without touching the store.
 */
import { boolean, object, string } from 'yup';
import type { StoredBranding } from '../../src/branding/branding.ts';
import { FOOTER_TEMPLATES, HEADER_TEMPLATES } from '../../src/branding/branding-tables.ts';
import { paths } from '../../src/core/api/paths.ts';
import { answerJson, get, may, member, post, put, type Sends, type TeamContext } from '../server/routing.ts';
import { someOf } from '../server/some-of.ts';
import { kind, type Stored } from '../server/store.ts';
import { renderLayout, renderPreview } from './render.ts';

/** Branding of each team; the id is the team's. */
export const brandings = kind<StoredBranding>('document-branding');

const aText = string().nullable().max(10_000);
/**
 * An object schema in yup otherwise fills in a missing object from its fields. With undefined as
 * the default, what was not sent stays recognisable as such, which saveBranding needs.
 */
const anElement = object({ isEnabled: boolean(), value: aText }).optional().default(undefined);
/**
 * Has no limit of its own, unlike the texts; the size allowed for the whole body bounds it.
 */
const aPicture = object({ isEnabled: boolean(), value: string().nullable() }).optional().default(undefined);
const aLook = { color: aText, fontColor: aText, font: aText };

/**
 * A template may be null, which rendering takes for the first one, and null must therefore also be
 * in the list of allowed values.
 */
const aBranding = object({
  isEnabled: boolean(),
  header: object({
    templateId: string()
      .nullable()
      .oneOf([null, ...HEADER_TEMPLATES]),
    logoImage: aPicture,
    headerImage: aPicture,
    tagline: anElement,
    caption: anElement,
    email: anElement,
    phoneNumber: anElement,
    ...aLook,
  })
    .optional()
    .default(undefined),
  footer: object({
    templateId: string()
      .nullable()
      .oneOf([null, ...FOOTER_TEMPLATES]),
    tagline: anElement,
    address: anElement,
    copyright: anElement,
    instagram: anElement,
    linkedIn: anElement,
    xTwitter: anElement,
    ...aLook,
  })
    .optional()
    .default(undefined),
  miscellaneous: object({
    documentBgColor: aText,
    headingFont: aText,
    bodyFont: aText,
    bodyFontColor: aText,
  })
    .optional()
    .default(undefined),
});

const aChange = aBranding.test(...someOf());

/** Limit for a branding, which has two pictures of 5 MB in it, written as text. */
const WITH_PICTURES = { megabytes: 15 };

function showBranding({ store, params }: TeamContext) {
  const stored = store.get(brandings, params.teamId);
  if (!stored) return null;
  // Takes the store's own fields off, so that the answer has the same shape as what was saved.
  const { $id, $createdAt, $updatedAt, ...branding } = stored as StoredBranding & Stored;
  return branding;
}

/** Changes only the parts that were sent. */
async function saveBranding(context: TeamContext & Sends<typeof aChange>): Promise<void> {
  // A key with the value undefined would still count as a key of the saved object, so such parts
  // are dropped first.
  const sent = Object.entries(await context.body(aChange)).filter(([, part]) => part !== undefined);
  context.store.save(brandings, context.params.teamId, Object.fromEntries(sent) as unknown as StoredBranding);
}

const { teams } = paths.v1;

/**
 * Two pictures of 5 MB grow by a third as base64, to about 13.3 MB, so both routes that receive a
 * branding need the raised limit.
 */
export const brandingRoutes = [
  get(teams.getDocumentBrandingConfig, may('branding.view_team'), showBranding),
  put(teams.updateDocumentBrandingConfig, may('branding.edit_team'), saveBranding, WITH_PICTURES),
  post(
    teams.getDocumentBrandingPreview,
    may('branding.view_team'),
    async ({ body }: Sends<typeof aBranding>) =>
      new Response(renderPreview((await body(aBranding)) as StoredBranding), {
        headers: { 'Content-Type': 'text/html' },
      }),
    WITH_PICTURES,
  ),
  // Any member may see the layout, since it frames the team's pages.
  get(teams.getBrandingLayout, member, ({ store, params }) =>
    answerJson(renderLayout(store.get(brandings, params.teamId))),
  ),
];
