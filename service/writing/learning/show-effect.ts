import { execFileSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';

/** Lines in which a measure tells what is wrong. */
const WRONG = /^Missing: |\((?:belongs|ends|misplaced|torn)[^()]*\)$/;

function measure(script: URL): { wrong: string[]; figures: string[] } {
  try {
    const lines = execFileSync(process.execPath, [fileURLToPath(script)], { encoding: 'utf8', stdio: 'pipe' })
      .trim()
      .split('\n');
    const end = lines.lastIndexOf('');
    return { wrong: lines.filter((line) => WRONG.test(line)), figures: lines.slice(end + 1) };
  } catch {
    // What was learned before may not suit what is asked for now.
    return { wrong: [], figures: ['Not to be measured'] };
  }
}

/** Learns something, and prints what that changes in talks from which nothing is learned. */
export async function showEffect(script: URL, learn: () => void | Promise<void>): Promise<void> {
  const before = measure(script);
  await learn();
  const after = measure(script);
  const print = (title: string, lines: string[], others: string[]) =>
    console.log([`\n${title}:`, ...lines.filter((line) => !others.includes(line))].join('\n'));
  print('Mended in talks from which nothing is learned', before.wrong, after.wrong);
  print('Wrong there now', after.wrong, before.wrong);
  console.log(`\nBefore:\n${before.figures.join('\n')}\nNow:\n${after.figures.join('\n')}`);
}
