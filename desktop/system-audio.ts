import { app, desktopCapturer, type Session, session } from 'electron';
import { onPageRequest } from './page-messages.ts';

type DisplayMediaHandler = NonNullable<Parameters<Session['setDisplayMediaRequestHandler']>[0]>;

const FEATURES_SWITCH = 'enable-features';

/** Lets screen captures carry the computer's sound on Linux and macOS; Windows needs no switch. */
function enableLoopbackFeatures() {
  const named = app.commandLine.getSwitchValue(FEATURES_SWITCH);
  app.commandLine.removeSwitch(FEATURES_SWITCH);
  const features = [
    'PulseaudioLoopbackForScreenShare',
    'MacLoopbackAudioForScreenShare',
    ...(named ? [named] : []),
    'MacSckSystemAudioLoopbackOverride',
  ];
  app.commandLine.appendSwitch(FEATURES_SWITCH, features.join(','));
}

async function findScreen() {
  const screens = await desktopCapturer.getSources({ types: ['screen'] }).catch(() => {
    throw new Error('Failed to get sources for system audio loopback capture.');
  });
  if (!screens[0]) throw new Error('No sources found for system audio loopback capture.');
  return screens[0];
}

/** Grants a capture with what the computer plays. A failure refuses it, so that the page doesn't wait for ever. */
const grantCapture: DisplayMediaHandler = async (_request, answer) => {
  try {
    answer({ video: await findScreen(), audio: 'loopback' });
  } catch (error) {
    console.error(error);
    answer(null);
  }
};

/** Lets the page capture what the computer plays, between its two requests. Call it before the platform is ready. */
export function prepareSystemAudio() {
  enableLoopbackFeatures();
  onPageRequest('enable-loopback-audio', () =>
    session.defaultSession.setDisplayMediaRequestHandler(grantCapture),
  );
  onPageRequest('disable-loopback-audio', () => session.defaultSession.setDisplayMediaRequestHandler(null));
}
