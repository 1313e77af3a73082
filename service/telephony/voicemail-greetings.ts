import { object, string } from 'yup';
import { isTooLarge, MAX_FILE_SIZE_MB, MB } from '../../src/ui/chosen-file.ts';
import { Refusal } from '../server/refusal.ts';
import type { Asks, MemberContext, Sends, Service } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';

/** Greetings that callers hear when a member doesn't answer; the id is made of the team's and the account's. */
const greetings = kind<{ path: string; size: number }>('voicemail-greetings');

type OfMember = Record<'teamId' | 'accountId', string>;

/** File of the member's greeting; an empty text when there is none. */
export const greetingOf = (store: Store, { teamId, accountId }: OfMember): string =>
  store.get(greetings, teamId + accountId)?.path ?? '';

const idOf = ({ params }: MemberContext) => params.teamId + params.accountId;
const folderOf = ({ params }: MemberContext) => `greetings/${params.teamId}/${params.accountId}`;
/** Place for uploads; a file there is no greeting until it is set. */
const uploadOf = (context: MemberContext) => `${folderOf(context)}/upload`;

/** Address from which a greeting is heard. */
export const greetingAddress = ({ files }: Pick<Service, 'files'>, path: string): string =>
  files.address(path, 'read', { contentType: /\.wav$/i.test(path) ? 'audio/wav' : 'audio/mpeg' });

export const readGreeting = ({ store, params }: MemberContext): string => greetingOf(store, params);

export function readGreetingAudio(context: MemberContext) {
  const greeting = context.store.get(greetings, idOf(context));
  if (!greeting) throw new Refusal(404, 'greeting_not_found');
  return { url: greetingAddress(context, greeting.path), size: greeting.size };
}

export const greetingUploadAddress = (context: MemberContext & Asks<'fileExtension'>): string =>
  context.files.address(uploadOf(context), 'store', { largest: MAX_FILE_SIZE_MB * MB });

const aGreeting = object({
  fileExtension: string()
    .matches(/^[A-Za-z0-9]{1,10}$/)
    .required(),
});

/** Makes the uploaded file the member's greeting. */
export async function setGreeting(context: MemberContext & Sends<typeof aGreeting>): Promise<void> {
  const { store, files } = context;
  const { fileExtension } = await context.body(aGreeting);
  const size = await files.size(uploadOf(context));
  if (size === 0) throw new Refusal(404, 'greeting_not_found');
  if (isTooLarge({ size })) throw new Refusal(413, 'file_too_large');
  const content = await files.read(uploadOf(context));
  const path = `${folderOf(context)}/${Date.now()}.${fileExtension}`;
  await files.write(path, content);
  const before = readGreeting(context);
  store.save(greetings, idOf(context), { path, size: content.length });
  await Promise.all([files.remove(uploadOf(context)), before && files.remove(before)]);
}

export async function deleteGreeting(context: MemberContext): Promise<void> {
  const path = readGreeting(context);
  context.store.remove(greetings, idOf(context));
  if (path) await context.files.remove(path);
}
