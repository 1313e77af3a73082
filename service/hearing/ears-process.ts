import { on } from 'node:events';
import type { Answer } from './ears.ts';
import type { Piece } from './hear-sound.ts';

// Runs as a process of its own, which `ears.ts` starts: hears one piece of sound after the other.
const answer = (content: Answer) => process.send?.(content);

// Nobody listens to it any more.
process.on('disconnect', () => process.exit());

try {
  // Loads the models, which fails where they can't run.
  const { hearSound } = await import('./hear-sound.ts');
  const { DamagedSound } = await import('./decode-sound.ts');
  const messages = on(process, 'message');
  const nextMessage = async () => (await messages.next()).value?.[0];
  answer({ isReady: true });
  for (;;) {
    const piece: Piece = await nextMessage();
    try {
      const heard = await hearSound(piece, {
        foundEnd: (end) => answer({ end }),
        shareVoices: (voices) => {
          answer({ voices });
          return nextMessage();
        },
      });
      answer({ heard });
    } catch (error) {
      answer({ error: String(error), isDamaged: error instanceof DamagedSound });
    }
  }
} catch (error) {
  answer({ error: String(error) });
}
