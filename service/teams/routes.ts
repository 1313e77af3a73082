import { paths } from '../../src/core/api/paths.ts';
import { answerPicture, PICTURE_BOUND, readPicture } from '../server/pictures.ts';
import { teams } from '../server/records.ts';
import {
  type Call,
  get,
  may,
  member,
  missingPermission,
  put,
  type Route,
  signedIn,
} from '../server/routing.ts';

const teamPaths = paths.v1.teams;

const listTeams = ({ caller, store }: Call) =>
  [...caller.teams.keys()].map((id) => store.get(teams, id)).filter((team) => team !== undefined);

type BannerCall = Call<typeof teamPaths.getTeamBanner>;

/** The team's cover picture, or the caller's own in the team. */
const bannerName = ({ caller, params }: BannerCall, scope: unknown) =>
  `teams/${params.teamId}/banners/${scope === 'team' ? 'team' : caller.account.$id}`;

const readBanner = (call: BannerCall) => answerPicture(call.files, bannerName(call, call.query.get('scope')));

/** The team's picture is its owner's to choose. */
async function storeBanner(call: BannerCall): Promise<void> {
  const { form, picture } = await readPicture(call, 'banner');
  const scope = form.get('scope');
  if (scope === 'team' && !call.caller.may(call.params.teamId, '*')) throw missingPermission();
  await call.files.write(bannerName(call, scope), picture, 'image/png');
}

export const teamRoutes: Route[] = [
  get(teamPaths.getTeams, signedIn, listTeams),
  get(teamPaths.getTeamBanner, member, readBanner),
  put(teamPaths.uploadTeamBanner, may('settings:member.edit'), storeBanner, PICTURE_BOUND),
];
