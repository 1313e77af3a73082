import { BUILT_IN, type ModelServer, type Settings } from '../server/settings.ts';
import { ModelFailure, requestModel } from './model-server.ts';

/** Time in which a server answers that has to load its model first. */
const LONGEST_CHECK_MS = 2 * 60_000;

/** A second of silence as a WAV file. */
function makeSilence(): File {
  const [rate, bytesPerSample] = [8000, 2];
  const size = rate * bytesPerSample;
  const header = Buffer.alloc(44);
  header.write('RIFF');
  header.writeUInt32LE(36 + size, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(size, 28);
  header.writeUInt16LE(bytesPerSample, 32);
  header.writeUInt16LE(8 * bytesPerSample, 34);
  header.write('data', 36);
  header.writeUInt32LE(size, 40);
  return new File([header, Buffer.alloc(size)], 'silence.wav', { type: 'audio/wav' });
}

async function check(server: ModelServer): Promise<void> {
  const deadline = Date.now() + LONGEST_CHECK_MS;
  const { model } = server;
  try {
    if (server.setting === 'NOTERRA_SPEECH') {
      const form = new FormData();
      form.append('file', makeSilence());
      form.append('model', model);
      await requestModel(server, 'audio/transcriptions', form, { deadline });
    } else {
      const messages = [{ role: 'user', content: 'Answer with the word "yes".' }];
      await requestModel(server, 'chat/completions', JSON.stringify({ model, messages }), { deadline });
    }
  } catch (error) {
    // It was told already.
    if (!(error instanceof ModelFailure)) throw error;
  }
}

/** Asks the models that people have set up for something small, which tells at once what to do about those that can't be used. */
export async function checkModels({ speechModel, languageModel }: Settings): Promise<void> {
  const servers = [speechModel, languageModel].filter((one) => one !== undefined && one !== BUILT_IN);
  await Promise.all(servers.map(check));
}
