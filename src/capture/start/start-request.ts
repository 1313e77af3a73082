import { format } from 'date-fns/format';
import { currentRoute } from '../../core/desktop-form.ts';
import type { Team } from '../../core/records.ts';
import { getContact } from '../../integrations/contacts.ts';
import { MADE_UP } from '../../meetings/made-up-names.ts';
import { Logger } from '../../ui/logger.ts';
import { hasVisibleText } from '../../ui/text.ts';

/** Name of a meeting that nobody named, such as "Noterra Meeting: Mar 3rd 9:05 am". */
export const getDefaultMeetingName = (now = new Date()) =>
  `${MADE_UP}Noterra Meeting: ${format(now, 'MMM do h:mm aaa')}`;

/** Whether the window is still on its way to a new meeting, or at one. */
export const isStartGoingOn = () => /\/(meetings|start-meeting)\//.test(currentRoute());

/**
 * The new meeting that an address asks for. A linked record gives its name and numbers; one that the service doesn't
 * find is linked all the same.
 */
export async function getCreationQuery(given: URLSearchParams, team: Team): Promise<URLSearchParams> {
  const participants = given.getAll('participant');
  const phoneNumbers = given.getAll('phoneNumber');
  const contactId = given.get('contactId');
  const type = given.get('type');
  const joinUrl = given.get('joinUrl');
  let name = given.get('description') ?? '';
  let hasFailed = false;

  if (contactId && type) {
    try {
      const contact = await getContact({ teamId: team.$id, contactId, type });
      name ||= contact.name ?? '';
      participants.push(...(contact.emails ?? []));
      phoneNumbers.push(...(contact.phoneNumbers ?? []));
    } catch (error) {
      Logger.error(error);
      hasFailed = true;
    }
  }
  const query = new URLSearchParams({ teamId: team.$id });
  for (const participant of participants) query.append('participant', participant);
  for (const phoneNumber of phoneNumbers) query.append('phoneNumber', phoneNumber);
  query.set('description', hasVisibleText(name) ? name : getDefaultMeetingName());
  if (contactId && type) query.set('contactId', `${type}-${contactId}`);
  if (hasFailed) query.set('integrationError', 'true');
  if (joinUrl) query.set('joinUrl', joinUrl);
  return query;
}
