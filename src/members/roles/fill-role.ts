import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { useChange } from '../../core/change.ts';
import { getRoles, updateRole } from '../roles.ts';
import { type Invitee, inviteMembers, memberLists, updateTeamMemberRole } from '../team-members.ts';

interface Request {
  teamId: string;
  roleId: string;
  /** Members who get the role. */
  accountIds: string[];
  invitees: Omit<Invitee, 'roleId'>[];
}

/** Reasons why members or invitations failed; these are left to be sent again. */
export interface Leftovers {
  members: Map<string, string>;
  invitation?: string;
}

/** Publishes a draft, since nobody can have a role before that. */
async function publish(teamId: string, roleId: string): Promise<void> {
  const { data } = await getRoles(teamId);
  const role = data.roles.find(({ $id }) => $id === roleId);
  if (!role) throw new Error('role_not_found');
  const { name, description, scopes } = role;
  if (role.status === 'draft') {
    await updateRole({ teamId, roleId, name, description, scopes, status: 'published' });
  }
}

/** Publishes a role, gives it to members and invites others with it. One failure doesn't stop the rest. */
async function fillRole({ teamId, roleId, accountIds, invitees }: Request): Promise<Leftovers> {
  await publish(teamId, roleId);
  const members = new Map<string, string>();
  await Promise.all(
    accountIds.map((accountId) =>
      updateTeamMemberRole({ teamId, accountId, roleId }).catch((error) => {
        members.set(accountId, formatErrorMessage(error));
      }),
    ),
  );
  if (invitees.length === 0) return { members };
  const invited = invitees.map((invitee) => ({ ...invitee, roleId }));
  const invitation = await inviteMembers({ teamId, members: invited }).then(
    () => undefined,
    formatErrorMessage,
  );
  return { members, invitation };
}

export const useFillRole = () => useChange(fillRole, { refresh: ({ teamId }) => memberLists(teamId) });
