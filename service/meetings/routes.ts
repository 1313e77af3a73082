import { paths } from '../../src/core/api/paths.ts';
import { del, get, may, member, patch, post, type Route } from '../server/routing.ts';
import { addAttachment, deleteAttachment, readAttachment } from './attachments.ts';
import { createMeeting, suggestMeetings } from './create-meeting.ts';
import { linkRecord, searchNoteLinks } from './linked-record.ts';
import { meetingOf } from './meeting-access.ts';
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

const teamPaths = paths.v1.teams;
const meetingPaths = teamPaths.meetings;
const { functions } = meetingPaths;

/** A line that lets every member in leaves the rest to `meetingOf`: the meeting's owner may do more than others. */
export const meetingRoutes: Route[] = [
  get(meetingPaths.getMeetings, may('meetings.view', 'meetings.view_team'), listMeetings),
  get(functions.getSuggestedMeetings, member, suggestMeetings),
  post(teamPaths.createMeeting, may('meetings.edit'), createMeeting),

  get(meetingPaths.meetingDetails, member, readDetails),
  get(meetingPaths.status.getStatus, member, (call) => meetingOf(call, 'view').status),
  patch(meetingPaths.updateMeetingName, member, renameMeeting),
  post(functions.changeMeetingType, member, changeMeetingType),
  post(functions.setMeetingAutojoin, member, setAutoJoin),
  post(functions.privacySetupForMeetings, may('meetings:private.edit'), changePrivacy),
  del(meetingPaths.deleteMeeting, member, deleteMeeting),
  post(meetingPaths.restoreMeeting, member, restoreMeeting),

  post(functions.linkContact, member, linkRecord),
  get(meetingPaths.notes.searchNoteLinks, member, searchNoteLinks),

  post(meetingPaths.uploadContext, member, addAttachment),
  get(meetingPaths.getAttachment, member, readAttachment),
  del(meetingPaths.deleteAttachment, member, deleteAttachment),
];
