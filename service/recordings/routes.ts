import { paths } from '../../src/core/api/paths.ts';
import { mayEdit, mayView } from '../meetings/meeting-access.ts';
import { get, post, type Route } from '../server/routing.ts';
import { controlBot, readSource, sendBot, uploadAddress } from './sources.ts';

const { sources } = paths.v1.teams.meetings;

/** What feeds a meeting (a recording made here, an uploaded file, a bot, a call). */
export const recordingRoutes: Route[] = [
  get(sources.getActiveSource, mayView, readSource),
  get(sources.getUploadSourceUrl, mayEdit, uploadAddress),
  post(sources.connectMeetingBot, mayEdit, sendBot),
  post(sources.controlMeetingBot, mayEdit, controlBot),
];
