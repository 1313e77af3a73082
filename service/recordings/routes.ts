import { paths } from '../../src/core/api/paths.ts';
import { mayEdit, mayView } from '../meetings/meeting-access.ts';
import { get, post } from '../server/routing.ts';
import { controlBot, readSource, sendBot, uploadAddress } from './sources.ts';

const { sources } = paths.v1.teams.meetings;

/** Routes of a meeting's sources: recordings made here, uploaded files, bots and calls. */
export const recordingRoutes = [
  get(sources.getActiveSource, mayView, readSource),
  get(sources.getUploadSourceUrl, mayEdit, uploadAddress),
  post(sources.connectMeetingBot, mayEdit, sendBot),
  post(sources.controlMeetingBot, mayEdit, controlBot),
];
