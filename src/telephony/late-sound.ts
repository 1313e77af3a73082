import { create } from 'zustand';

/** Whether the service has stored nothing of a call's recording for some seconds, so that this window alone has it. */
export const useLateSound = create<boolean>()(() => false);

export const LATE_SOUND =
  'Your call can’t be stored right now. Its recording is kept in this window and will be stored as soon as possible. Please leave the window open until then.';
