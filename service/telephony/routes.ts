import { paths } from '../../src/core/api/paths.ts';
import { get, may, member, post, type Route } from '../server/routing.ts';
import { listCallerIds, registerCallerId } from './caller-ids.ts';
import { createConferenceCall } from './conference-calls.ts';

const teamPaths = paths.v1.teams;

export const telephonyRoutes: Route[] = [
  get(teamPaths.dialer.getCallerId, member, listCallerIds),
  post(teamPaths.registerCallerId, member, registerCallerId),
  post(teamPaths.meetings.functions.createConferenceCall, may('meetings.edit'), createConferenceCall),
];
