import { array, object, string } from 'yup';
import { appPaths } from '../../src/core/app-paths.ts';
import { LONGEST_MEMBER_NAME } from '../../src/core/text-limits.ts';
import { hasVisibleText } from '../../src/ui/text.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { aLine } from '../server/a-line.ts';
import { checkRoom } from '../server/check-room.ts';
import { interfaceLink } from '../server/interface-link.ts';
import { sendMail } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import { accounts, memberships, teams } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Sends, TeamContext } from '../server/routing.ts';
import { joinTeam } from '../teams/make-team.ts';
import { findGrantableRole } from './members.ts';

/**
 * Path that the mail's link leads to, from an address of the interface. Only the path counts, so that no mail
 * leads to another site, and one sent by the desktop application works too. A path without a slash
 * ("x:.elsewhere.example") would lengthen the host's name.
 */
function pathOf(address: string): string {
  const path = URL.parse(address)?.pathname;
  return path?.startsWith('/') ? path : appPaths.acceptInvite;
}

/** Most people who are invited at once, since all of them are added in one step. */
const MOST_INVITED = 200;

/** Most members of a team. */
const MOST_MEMBERS = 5000;

const invitation = object({
  members: array(
    object({
      name: aLine(LONGEST_MEMBER_NAME).required().test('visible', hasVisibleText),
      email: string().trim().lowercase().email().required(),
      roleId: string().required(),
    }),
  )
    .min(1)
    .max(MOST_INVITED, `No more than ${MOST_INVITED} people can be invited at once.`)
    .required(),
  redirectUrl: string().required(),
});

/** Adds people to the team and mails each a link to sign in: all of them, or nobody. */
export async function inviteMembers(context: TeamContext & Sends<typeof invitation>): Promise<void> {
  const { store, caller, params, body } = context;
  const { teamId } = params;
  const { members, redirectUrl } = await body(invitation);
  const inviter = caller.account.name || caller.account.email;
  store.transaction(() => {
    checkRoom(store, memberships, teamId, MOST_MEMBERS, members.length);
    const team = store.get(teams, teamId);
    for (const { name, email, roleId } of members) {
      findGrantableRole(store, caller, teamId, roleId);
      const known = store.first(accounts, { email });
      if (known && store.first(memberships, { teamId, accountId: known.$id })) {
        throw new Refusal(409, 'member_already_exists');
      }
      const accountId = joinTeam(store, teamId, { name, email, roleId });
      // The inviting member's region, since most colleagues call from the same country.
      const { defaultRegion } = caller.account.prefs;
      if (!known) store.update(accounts, accountId, { prefs: { defaultRegion } });
      savePreferences(store, memberPreferencesId(teamId, accountId), { onboardingRequested: true });
      sendMail(store, {
        to: email,
        ...mailTexts.invitation(inviter, team?.name ?? ''),
        link: interfaceLink(context, pathOf(redirectUrl), { email, teamId }),
      });
    }
  });
}
