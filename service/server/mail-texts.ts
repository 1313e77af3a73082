/*
 * Holds the wording of each mail as a function that takes what the mail is about and gives subject
 * and text, without sending anything. Links are not part of the texts: a mail carries its link in
 * a field of its own. Lifetimes come from the same constants that set when a link expires, so
 * changing one there changes the mail too. The closing `satisfies` checks what each function gives
 * back but keeps its own parameters known to callers.
 */
import { formatDuration } from 'date-fns/formatDuration';
import { CODE_SECONDS } from '../../src/ui/form/password-rules.ts';
import type { MailText } from './mail.ts';
import { type Lifetime, linkLifetimes } from './one-time-secrets.ts';

const LONGEST_QUOTE = 80;

/** Words in quotation marks, cut where they would fill a subject. */
function quote(text: string): string {
  // The cut also drops the last run of spaces and what follows it, so no word is left in halves.
  // If the first 80 characters end exactly with a word, that word goes as well; if they contain no
  // space, they all stay. With ellipsis and quotation marks, the result has at most 83 characters.
  const isLong = text.length > LONGEST_QUOTE;
  return `“${isLong ? `${text.slice(0, LONGEST_QUOTE).replace(/\s+\S*$/, '')}…` : text}”`;
}

/**
 * A lifetime of `{ minutes: 15 }` gives "It works once, within 15 minutes."
 */
const worksFor = (lifetime: Lifetime) => `It works once, within ${formatDuration(lifetime)}.`;

/** Subjects and texts of all mails that are sent. Members choose on the page "Notifications" which of the last they get. */
export const mailTexts = {
  loginLink: () => ({
    subject: 'Your login link for Noterra',
    text: `Open this link to log in. ${worksFor(linkLifetimes['sign-in'])}`,
  }),
  passwordLink: () => ({
    subject: 'Reset your Noterra password',
    text: `Open this link to choose a new password. ${worksFor(linkLifetimes.password)}`,
  }),
  // The division should come out even: 90 seconds would be written as "1.5 minutes".
  passwordCode: (code: string) => ({
    subject: `${code} is your Noterra code`,
    text: `Enter the code ${code} in Noterra to set your password. ${worksFor({ minutes: CODE_SECONDS / 60 })} If you asked for none, somebody else uses your account: sign out the devices that you don't know.`,
  }),
  emailVerification: () => ({
    subject: 'Verify your e-mail address',
    text: `Open this link in the browser in which you use Noterra. ${worksFor(linkLifetimes.email)}`,
  }),
  invitation: (inviter: string, team: string) => ({
    subject: `${inviter} invited you to ${team} on Noterra`,
    text: 'Open this link to get in. You need no password: we mail a login link to this address.',
  }),
  contactCard: (numbers: string[]) => ({
    subject: 'Your Noterra contact card',
    text: ['Noterra, direct calling', ...numbers, 'These numbers are examples: nobody answers them.'].join(
      '\n',
    ),
  }),

  notes: (meeting: string, text: string) => ({ subject: `Notes: ${meeting}`, text }),
  document: (name: string, meeting: string, text: string) => ({ subject: `${name}: ${meeting}`, text }),
  // A single promise is quoted in the subject itself; otherwise the subject has their number and
  // the meeting. Only the subject is shortened: the text lists each promise in full.
  reminder: (meeting: string, promises: string[]) => ({
    subject:
      promises.length === 1
        ? `Reminder: ${quote(promises[0]!)}`
        : `Reminder: ${promises.length} things were promised in ${quote(meeting)}`,
    text: [`This was promised in “${meeting}”:`, ...promises.map((promise) => `• ${promise}`)].join('\n'),
  }),
  // `percent` is written as it comes, so it has to be a rounded number up to 100, not a fraction
  // of 1.
  typePredicted: (meeting: string, type: string, percent: number) => ({
    subject: `${quote(meeting)} was filed as “${type}”`,
    text: `Nobody had chosen a type for this meeting, so Noterra did, by what was said (${percent}% sure). You can choose another one on its page.`,
  }),
  // `isPrivate` is the state after the change.
  privacyChanged: (meeting: string, isPrivate: boolean) => ({
    subject: `${quote(meeting)} is now ${isPrivate ? 'private' : 'visible to your team'}`,
    text: isPrivate
      ? 'Only you can open this meeting from now on, and nothing of it is sent to other systems.'
      : 'Members of your team can open this meeting from now on.',
  }),
  integrationBroken: (system: string) => ({
    subject: `${system} has to be connected again`,
    text: `${system} no longer lets Noterra in. Until somebody connects it again, nothing is sent there or read from there.`,
  }),
  integrationDisconnected: (system: string, member: string) => ({
    subject: `${member} disconnected ${system}`,
    text: `Until somebody connects ${system} again, nothing is sent there or read from there.`,
  }),
  missedCall: (caller: string, from: string, to: string) => ({
    subject: `Missed call from ${caller}`,
    text: `${from} called your number ${to}, and nobody answered.`,
  }),
  // An empty transcript also gets the replacement, which `??` would not give it.
  voicemail: (caller: string, transcript: string) => ({
    subject: `Voicemail from ${caller}`,
    text: transcript || 'There is no transcript of this message. Listen to it on its page.',
  }),
} satisfies Record<string, (...about: never[]) => MailText>;
