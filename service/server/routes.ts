import { paths } from '../../src/core/api/paths.ts';
import { anyone, get } from './routing.ts';

export const serverRoutes = [get(paths.v1.ping, anyone, () => new Response('Pong'))];
