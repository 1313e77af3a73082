/*
 * Ties the addresses to their handlers: reading the client and answering it stand behind signedIn,
 * while the application's page is open to anyone.
 */
import { paths } from '../../src/core/api/paths.ts';
import { anyone, get, post, signedIn } from '../server/routing.ts';
import { answerApplication, OUTSIDE_APPLICATION, readClient } from './applications.ts';
import { outsideApplicationPage } from './outside-application.ts';

const { getClient, authorize } = paths.v1.oauth2;

export const applicationRoutes = [
  get(getClient, signedIn, readClient),
  post(authorize, signedIn, answerApplication),
  get(OUTSIDE_APPLICATION.path, anyone, outsideApplicationPage),
];
