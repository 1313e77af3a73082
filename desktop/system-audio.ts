import { type Session, session } from 'electron';
import { initMain } from 'electron-audio-loopback';

/**
 * The package leaves a page waiting for ever when there is no screen to capture, so its handler is wrapped:
 * a failure answers the page with a refusal.
 */
const answeringSession: Pick<Session, 'setDisplayMediaRequestHandler'> = {
  setDisplayMediaRequestHandler(handler) {
    session.defaultSession.setDisplayMediaRequestHandler(
      handler &&
        (async (request, answer) => {
          try {
            await handler(request, answer);
          } catch (error) {
            console.error(error);
            answer(null);
          }
        }),
    );
  },
};

/** Lets the page capture what the computer plays, between its two requests. Call it before the platform is ready. */
export function prepareSystemAudio() {
  initMain({ sessionOverride: answeringSession as Session });
}
