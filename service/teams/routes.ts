import { paths } from '../../src/core/api/paths.ts';
import { answerPicture, PICTURE_BOUND, readPicture } from '../server/pictures.ts';
import { teams } from '../server/records.ts';
import {
  type Asks,
  type Context,
  get,
  may,
  member,
  missingPermission,
  put,
  type SendsForm,
  signedIn,
} from '../server/routing.ts';
import { coverPhotoName } from './cover-photos.ts';

const teamPaths = paths.v1.teams;

const listTeams = ({ caller, store }: Context) =>
  [...caller.teams.keys()].map((id) => store.get(teams, id)).filter((team) => team !== undefined);

type BannerContext = Context<typeof teamPaths.getTeamBanner>;

const bannerName = ({ caller, params }: BannerContext, scope: unknown) =>
  coverPhotoName(params.teamId, scope === 'team' ? 'team' : caller.account.$id);

const readBanner = (context: BannerContext & Asks<'scope'>) =>
  answerPicture(context.files, bannerName(context, context.query.get('scope')));

/** The team's picture is its owner's to choose. */
async function storeBanner(context: BannerContext & SendsForm): Promise<void> {
  const { form, picture } = await readPicture(context, 'banner');
  const scope = form.get('scope');
  if (scope === 'team' && !context.caller.may(context.params.teamId, '*')) throw missingPermission();
  await context.files.write(bannerName(context, scope), picture);
}

export const teamRoutes = [
  get(teamPaths.getTeams, signedIn, listTeams),
  get(teamPaths.getTeamBanner, member, readBanner),
  put(teamPaths.uploadTeamBanner, may('settings:member.edit'), storeBanner, PICTURE_BOUND),
];
