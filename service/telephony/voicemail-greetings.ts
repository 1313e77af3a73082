import { object, string } from 'yup';
import { Refusal } from '../server/refusal.ts';
import type { MemberCall } from '../server/routing.ts';
import { kind } from '../server/store.ts';

/** The file that callers hear when a member doesn't answer; the id is the team's and the account's. */
const greetings = kind<{ path: string; size: number }>('voicemail-greetings');

const idOf = ({ params }: MemberCall) => params.teamId + params.accountId;
const folderOf = ({ params }: MemberCall) => `greetings/${params.teamId}/${params.accountId}`;
/** What was uploaded counts only once it is set. */
const uploadOf = (call: MemberCall) => `${folderOf(call)}/upload`;

export const readGreeting = (call: MemberCall): string => call.store.get(greetings, idOf(call))?.path ?? '';

export function readGreetingAudio(call: MemberCall) {
  const greeting = call.store.get(greetings, idOf(call));
  if (!greeting) throw new Refusal(404, 'greeting_not_found');
  return { url: call.files.address(greeting.path, 'read'), size: greeting.size };
}

export const greetingUploadAddress = (call: MemberCall): string =>
  call.files.address(uploadOf(call), 'write');

const CONTENT_TYPES: Record<string, string> = { wav: 'audio/wav' };

/** Takes what was uploaded as the member's greeting. */
export async function setGreeting(call: MemberCall): Promise<void> {
  const { store, files } = call;
  const { fileExtension } = await call.body(
    object({
      fileExtension: string()
        .matches(/^[A-Za-z0-9]{1,10}$/)
        .required(),
    }),
  );
  if ((await files.size(uploadOf(call))) === 0) throw new Refusal(404, 'greeting_not_found');
  const content = await files.read(uploadOf(call));
  const path = `${folderOf(call)}/${Date.now()}.${fileExtension}`;
  await files.write(path, content, CONTENT_TYPES[fileExtension.toLowerCase()] ?? 'audio/mpeg');
  const before = readGreeting(call);
  store.save(greetings, idOf(call), { path, size: content.length });
  await Promise.all([files.remove(uploadOf(call)), before && files.remove(before)]);
}

export async function deleteGreeting(call: MemberCall): Promise<void> {
  const path = readGreeting(call);
  call.store.remove(greetings, idOf(call));
  if (path) await call.files.remove(path);
}
