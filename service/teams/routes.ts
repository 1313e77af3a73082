import { paths } from '../../src/core/api/paths.ts';
import { answerPicture } from '../server/pictures.ts';
import { teams } from '../server/records.ts';
import { type Call, get, member, type Route, signedIn } from '../server/routing.ts';

const teamPaths = paths.v1.teams;

const listTeams = ({ caller, store }: Call) =>
  [...caller.teams.keys()].map((id) => store.get(teams, id)).filter((team) => team !== undefined);

/** The team's cover picture, or the caller's own in the team. */
function readBanner({ caller, files, params, query }: Call<typeof teamPaths.getTeamBanner>) {
  const owner = query.get('scope') === 'team' ? 'team' : caller.account.$id;
  return answerPicture(files, `teams/${params.teamId}/banners/${owner}`);
}

export const teamRoutes: Route[] = [
  get(teamPaths.getTeams, signedIn, listTeams),
  get(teamPaths.getTeamBanner, member, readBanner),
];
