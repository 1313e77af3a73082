import { useEffect, useState } from 'react';
import { useAlertContext } from '../../ui/alerts.tsx';
import type { Role } from '../roles.ts';

/** The role that a page is about. It stays when a colleague deletes it, and with it what is typed on the page. */
export function useOpenedRole(roles: Role[] | undefined, roleId: string | undefined) {
  const { showAlert } = useAlertContext();
  const listed = roles?.find(({ $id }) => $id === roleId);
  const [opened, setOpened] = useState(listed);
  if (listed && listed !== opened) setOpened(listed);
  const role = listed ?? (opened?.$id === roleId ? opened : undefined);
  const isDeleted = roles !== undefined && role !== undefined && !listed;
  useEffect(() => {
    if (isDeleted) showAlert('This role was deleted meanwhile. What you typed is still here.', 'warning');
  }, [isDeleted, showAlert]);
  return { role, isDeleted };
}
