/**
 * Failed request to the service. The message is the service's error code, or its own sentence for a missing
 * permission.
 */
export class ServiceError extends Error {
  /** Absent when no answer came at all. */
  readonly status?: number;
  /** What to do, in the service's own words, where it depends on how the service is set up. */
  readonly advice?: string;

  constructor(message: string, status?: number, advice?: string) {
    super(message);
    this.name = 'ServiceError';
    this.status = status;
    this.advice = advice;
  }
}

export const isNotFound = (error: unknown): boolean => error instanceof ServiceError && error.status === 404;

/** Whether the caller's role doesn't allow it. */
export const isForbidden = (error: unknown): boolean => error instanceof ServiceError && error.status === 403;

/** Whether the meeting is somebody else's private one, as after its owner has made it private. */
export const isOfOwnerAlone = (error: unknown): boolean =>
  error instanceof ServiceError && error.message === 'meeting_of_owner';

/** Whether the service has said no. Without an answer, or after a fault of its own, the same may still go well. */
export const isRefused = (error: unknown): error is ServiceError & { status: number } =>
  error instanceof ServiceError && error.status !== undefined && error.status < 500;

/** Whether the service has said no for good, and not only because it was asked too often. */
export const isRefusedForGood = (error: unknown): boolean => isRefused(error) && error.status !== 429;

/** Whether the caller doesn't belong to the team, or no longer: others mustn't learn that it exists. */
export const isOutsideTeam = (error: unknown): boolean =>
  error instanceof ServiceError && error.message === 'team_not_found';

/** Whether somebody else has changed what was to be replaced after it was read. */
export const isOvertaken = (error: unknown): boolean => error instanceof ServiceError && error.status === 412;

/** Whether a meeting was deleted, or never existed. Those who may restore it still find it. */
export const isMeetingGone = (error: unknown): boolean =>
  error instanceof ServiceError && error.message === 'meeting_not_found';

/** Whether the service has refused what was sent because of its size. */
export const isContentTooLarge = (error: unknown): boolean =>
  error instanceof ServiceError && error.status === 413;

/** Whether the service has answered that there is nothing for this caller. Other failures may pass. */
export const isFinal = (error: unknown): boolean => isForbidden(error) || isNotFound(error);
