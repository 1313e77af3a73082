import { paths } from '../../src/core/api/paths.ts';
import { mayView } from '../meetings/meeting-access.ts';
import { anyone, del, get, LONG_TEXT, may, post, put } from '../server/routing.ts';
import {
  readExternalLayout,
  readExternalPage,
  readItemAddress,
  readItemThumbnail,
} from './external-pages.ts';
import {
  createPage,
  listPages,
  mayDeletePage,
  mayEditPage,
  mayViewPage,
  sharablePages,
  sharePage,
  shareSnippet,
  updatePage,
} from './pages.ts';

const { teams } = paths.v1;

export const sharablePageRoutes = [
  get(teams.getSharablePage, may('shareable-pages.view', 'shareable-pages.view_team'), listPages),
  post(
    teams.createSharablePage,
    may('shareable-pages.edit', 'shareable-pages.edit_team'),
    createPage,
    LONG_TEXT,
  ),
  put(teams.updateSharablePage, mayEditPage, updatePage, LONG_TEXT),
  del(
    teams.deleteSharablePage,
    mayDeletePage,
    ({ store, page }) => void store.remove(sharablePages, page.$id),
  ),
  post(teams.getSharablePageToken, mayViewPage, sharePage),
  post(teams.createSnippetSubmittal, mayView, shareSnippet),

  get(teams.getExternalSharablepage, anyone, readExternalPage),
  get(teams.getExternalBrandingLayout, anyone, readExternalLayout),
  get(teams.getExternalDatasourceUrl, anyone, readItemAddress),
  get(teams.getExternalThumbnail, anyone, readItemThumbnail),
];
