import type { Files } from '../server/files.ts';
import { answerPicture } from '../server/pictures.ts';
import type { MemberOfTeam } from '../server/records.ts';

/** Name of a cover photo's file: the team's, or a member's own in the team. */
export const coverPhotoName = (teamId: string, owner: 'team' | MemberOfTeam['accountId']): string =>
  `teams/${teamId}/banners/${owner}`;

/** Picture that a member's bot shows in a call: the member's own, otherwise the team's. */
export async function answerBotPicture(files: Files, { teamId, accountId }: MemberOfTeam): Promise<Response> {
  const own = coverPhotoName(teamId, accountId);
  return answerPicture(files, (await files.exists(own)) ? own : coverPhotoName(teamId, 'team'));
}
