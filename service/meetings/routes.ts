/*
 * Pairs the API paths of meetings with a check of access and the handler that answers them. The
 * path strings come from the shared definitions under src, so none is spelled out here. A request
 * for an entry has to pass its check, and the work itself is done in the imported modules.
 */
import { paths } from '../../src/core/api/paths.ts';
import { del, get, may, member, patch, post, WITH_DOCUMENT } from '../server/routing.ts';
import { addAttachment, deleteAttachment, readAttachment } from './attachments.ts';
import { createMeeting, suggestMeetings } from './create-meeting.ts';
import { linkRecord, searchNoteLinks } from './linked-record.ts';
import { mayChangePrivacy, mayDelete, mayEdit, mayView } from './meeting-access.ts';
import {
  changeMeetingType,
  changePrivacy,
  deleteMeeting,
  renameMeeting,
  restoreMeeting,
  setAutoJoin,
} from './meeting-changes.ts';
import { readDetails } from './meeting-details.ts';
import { listMeetings } from './meeting-list.ts';
import { readStatus } from './read-status.ts';

const teamPaths = paths.v1.teams;
const meetingPaths = teamPaths.meetings;
const { functions } = meetingPaths;

/**
 * Listing and creating ask for named rights or mere membership, while the entries about a single
 * meeting ask whether it may be viewed, edited, deleted or made private. Restoring takes the same
 * check as deleting. Uploading is the one entry that passes WITH_DOCUMENT as well.
 */
export const meetingRoutes = [
  get(meetingPaths.getMeetings, may('meetings.view', 'meetings.view_team'), listMeetings),
  get(functions.getSuggestedMeetings, member, suggestMeetings),
  post(teamPaths.createMeeting, may('meetings.edit'), createMeeting),

  get(meetingPaths.meetingDetails, mayView, readDetails),
  get(meetingPaths.status.getStatus, mayView, readStatus),
  patch(meetingPaths.updateMeetingName, mayEdit, renameMeeting),
  post(functions.changeMeetingType, mayEdit, changeMeetingType),
  post(functions.setMeetingAutojoin, mayEdit, setAutoJoin),
  post(functions.privacySetupForMeetings, mayChangePrivacy, changePrivacy),
  del(meetingPaths.deleteMeeting, mayDelete, deleteMeeting),
  post(meetingPaths.restoreMeeting, mayDelete, restoreMeeting),

  post(functions.linkContact, mayEdit, linkRecord),
  get(meetingPaths.notes.searchNoteLinks, mayView, searchNoteLinks),

  post(meetingPaths.uploadContext, mayEdit, addAttachment, WITH_DOCUMENT),
  get(meetingPaths.getAttachment, mayView, readAttachment),
  del(meetingPaths.deleteAttachment, mayEdit, deleteAttachment),
];
