import { formatErrorMessage } from './api/error-texts.ts';
import { isRefused } from './api/errors.ts';

/** Text for people about a failure: why the service has refused, or `otherwise` where it may still go well. */
export const formatRefusal = (error: unknown, otherwise: string): string =>
  isRefused(error) ? formatErrorMessage(error, otherwise) : otherwise;
