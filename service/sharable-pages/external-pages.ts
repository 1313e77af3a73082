import type { ExternalPage } from '../../src/sharing/external-pages.ts';
import { UNAVAILABLE } from '../../src/sharing/page-tables.ts';
import { renderLayout } from '../branding/render.ts';
import { brandings } from '../branding/routes.ts';
import { makePdf } from '../documents/make-pdf.ts';
import { digest } from '../server/digest.ts';
import { ADDRESS_MS } from '../server/files.ts';
import { Refusal } from '../server/refusal.ts';
import { type Asks, answerJson, type Context } from '../server/routing.ts';
import { answerThumbnail, snippetAddress } from '../snippets/snippets.ts';
import { sharablePages } from './pages.ts';
import { checkShareToken } from './share-tokens.ts';
import { findSource, findSources } from './sources.ts';

/** Routes for people outside the team. Each request brings the token of their link. */

type ExternalContext = Context<'{teamId}/{referenceId}'>;

async function openPage({ store, params }: ExternalContext, token: string | null) {
  const { teamId, referenceId } = params;
  const endsAt = await checkShareToken(store, token, referenceId);
  const page = store.first(sharablePages, { teamId, referenceId });
  if (!page) throw new Refusal(404, 'submittal_not_found');
  return { page, endsAt };
}

const sentToken = ({ request }: ExternalContext) => request.headers.get('x-share-token');

/** Page without ids of meetings and of members, which are nobody's business outside. */
export async function readExternalPage(context: ExternalContext) {
  const { page } = await openPage(context, sentToken(context));
  const { referenceId, title, description, layoutId, datasources } = page;
  const sources = await findSources(context.store, datasources);
  const items = datasources.map(({ $id, type, nickname }, index) => {
    const found = sources[index];
    if (!found) return { $id, type, nickname: UNAVAILABLE };
    const { title, snippet } = found;
    const media = snippet && {
      mediaType: snippet.mediaType,
      duration: snippet.endTime - snippet.startTime,
    };
    return { $id, type, nickname: nickname || title, ...media };
  });
  return answerJson<ExternalPage>({
    referenceId,
    title,
    description,
    layoutId,
    datasources: items,
  });
}

export async function readExternalLayout(context: ExternalContext) {
  const { page } = await openPage(context, sentToken(context));
  return answerJson(renderLayout(context.store.get(brandings, page.teamId)));
}

type ItemContext = ExternalContext & Context<'{datasourceId}'>;

/** Item of the page with its snippet or document, refused once that may not be shown any more. */
async function findItem(context: ItemContext, token: string | null) {
  const { page, endsAt } = await openPage(context, token);
  const item = page.datasources.find(({ $id }) => $id === context.params.datasourceId);
  const source = item && findSource(context.store, item);
  if (!source) throw new Refusal(404, 'submittal_item_not_found');
  return { item, source, endsAt };
}

export async function readItemThumbnail(context: ItemContext): Promise<Response> {
  const { source } = await findItem(context, sentToken(context));
  if (!source.snippet) throw new Refusal(404, 'submittal_item_not_found');
  return answerThumbnail(context.files, source.snippet);
}

/** Raised when PDFs come out differently, so that stored ones are made anew. */
const PDF_VERSION = 2;

/** Address of an item's file. It ends with the link, or earlier, since open pages ask for another one. */
export async function readItemAddress(context: ItemContext & Asks<'shareToken'>): Promise<string> {
  const { store, files, query } = context;
  const { item, source, endsAt } = await findItem(context, query.get('shareToken'));
  const title = item.nickname || source.title;
  const lifetimeMs = Math.min(endsAt - Date.now(), ADDRESS_MS);
  if (source.snippet) return snippetAddress(context, source.snippet, title, lifetimeMs);
  const { text } = source.document;
  const branding = store.get(brandings, context.params.teamId);
  const form = digest([PDF_VERSION, title, text, branding?.$updatedAt].join('\n'));
  const name = `shared-documents/${item.meetingId}/${form}.pdf`;
  if (!(await files.exists(name))) {
    await files.write(name, await makePdf(title, text, branding));
  }
  return files.address(name, 'read', {
    lifetimeMs,
    download: `${title}.pdf`,
    contentType: 'application/pdf',
  });
}
