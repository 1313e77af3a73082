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
  process.on('message', async (piece: Piece) => {
    try {
      answer({ heard: await hearSound(piece) });
    } catch (error) {
      answer({ error: String(error), isDamaged: error instanceof DamagedSound });
    }
  });
  answer({ isReady: true });
} catch (error) {
  answer({ error: String(error) });
}
