// Has the texts of calls spoken by machine; see README.md.
import { execFileSync } from 'node:child_process';
import { statSync } from 'node:fs';
import path from 'node:path';
import { CONSENTS, GREETING, VOICE } from '../spoken-texts.ts';

/** Voices that eSpeak NG doesn't name like the language. */
const VOICES: Record<string, string> = {
  'en-AU': 'en-gb-x-gbclan',
  'en-IE': 'en-gb-scotland',
  'en-NZ': 'en-gb-x-rp',
  'fr-CA': 'fr-be',
  'de-DE': 'de',
  'nl-NL': 'nl',
  'es-ES': 'es',
};

function speak(name: string, text: string, language: string): void {
  const file = path.join(import.meta.dirname, `${name}.webm`);
  // The sound stays in memory and goes to ffmpeg through its standard input. A code that VOICES
  // doesn't list, such as fr-FR, is passed to espeak-ng as it is. If either program fails,
  // execFileSync throws and the remaining texts aren't spoken.
  const wave = execFileSync('espeak-ng', ['--stdout', '-s', '150', '-v', VOICES[language] ?? language, text]);
  const options = ['-ar', '48000', '-ac', '1', '-c:a', 'libopus', '-b:a', '20k'];
  execFileSync('ffmpeg', ['-loglevel', 'error', '-y', '-i', '-', ...options, file], { input: wave });
  console.log(`${name}: ${Math.round(statSync(file).size / 1000)} kB`);
}

// The hyphen becomes an underscore in file names: en-US gives recording-consent-en_US.webm.
for (const [code, text] of Object.entries(CONSENTS))
  speak(`recording-consent-${code.replace('-', '_')}`, text, code);
speak('voice', VOICE, 'en-GB');
speak('greeting', GREETING, 'en-US');
