import { paths } from '../../src/core/api/paths.ts';
import { anyone, get, type Route } from './routing.ts';

export const serverRoutes: Route[] = [get(paths.v1.ping, anyone, () => new Response('Pong'))];
