import { paths } from '../../src/core/api/paths.ts';
import { del, get, member, post, type Route } from '../server/routing.ts';
import { playingAddress, uploadAddress } from './recordings.ts';
import { connectConferenceCall, controlBot, disconnectSource, readSource, sendBot } from './sources.ts';

const { recordings, sources } = paths.v1.teams.meetings;

/** What feeds a meeting (a recording made here, an uploaded file, a bot, a call), and what came of it. */
export const recordingRoutes: Route[] = [
  get(sources.getActiveSource, member, readSource),
  del(sources.getActiveSource, member, disconnectSource),
  get(sources.getUploadSourceUrl, member, uploadAddress),
  post(sources.connectMeetingBot, member, sendBot),
  post(sources.controlMeetingBot, member, controlBot),
  post(sources.connectConferenceCall, member, connectConferenceCall),
  get(recordings.getRecordingUrl, member, playingAddress),
];
