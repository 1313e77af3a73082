import { toPathBuilders } from '../path-builders.ts';
import { paths } from './paths.ts';

/** Paths of the service by name: a text, or a function of the path's parameters in their order. */
export const endpoints = toPathBuilders(paths);
