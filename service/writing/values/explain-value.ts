import type { Pay } from '../amounts/amounts.ts';
import type { Mention } from '../amounts/mentions.ts';
import { type FoundNumber, findNumbers } from '../amounts/numbers.ts';
import { isMentionOf, isReadAs, ROLES, type Role, type Values } from '../amounts/values.ts';
import { correctTalk } from '../reading/corrections.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { type Hindrance, LEAST_CHANCES, sentencesWithValues, weighMentions } from './said-values.ts';

// Tells whoever mends a value why it is wrong or missing. There are three causes, each with another cure.

/** What helps against each cause. */
export const CURES = `Misread: mend the rules in service/writing/amounts.
The wrong role: add talks with such ones to service/writing/values/talks.
A limit keeps out what can't be, or isn't sure. No examples change it, though sentences of a kind become surer with many talks.`;

const percent = (chance: number) => `${Math.round(100 * chance)} %`;

/** Least chance that is worth telling. */
const LEAST_TOLD = 0.05;

const tellChances = (chances: Record<Role, number>) =>
  ROLES.filter((role) => chances[role] >= LEAST_TOLD)
    .sort((a, b) => chances[b] - chances[a])
    .map((role) => `${role} ${percent(chances[role])}`)
    .join(', ') || 'no role';

const tellPay = ({ from, to, currency, period }: Pay) =>
  [to ? `${from}-${to}` : from, currency, period].filter(Boolean).join(' ');

const LIMITS: Record<Exclude<Hindrance, 'role' | 'chance'>, string> = {
  size: 'nobody is paid so much or little',
  past: 'the time is over',
  appointment: 'it tells when people meet',
  other: 'it is somebody else’s',
  open: 'the recruiter names it, and nobody agrees',
};

/** Value of a field that is wrong or missing. */
interface Asked {
  /** What the field may ask for. */
  roles: Role[];
  /** What people wrote down after the talk. */
  values: Values;
  /** Whether a mention is what was proposed. */
  isProposed: (mention: Mention) => boolean;
}

/** Sentences that decided on a value, each with how its amount or time was read, and why it counts or doesn't. */
export function explain({ roles, values, isProposed }: Asked, talk: TeamTexts, isClient: boolean): string[] {
  const meeting = correctTalk(talk);
  const sentences = sentencesWithValues(meeting, isClient);
  const { weighed, inMoney } = weighMentions(sentences, isClient, meeting.countries);
  const tells = (mention: Mention, isRead: (...asked: Parameters<typeof isReadAs>) => boolean) =>
    roles.some((role) =>
      values[role]?.some((value) => isMentionOf(mention, role, value) && isRead(mention, role, value)),
    );
  const decide = (mention: (typeof weighed)[number]): string => {
    if (!tells(mention, () => true)) return 'Wrong role: it is none of the values';
    if (!tells(mention, isReadAs)) return 'Misread';
    const hindrances = roles.map((role) => mention.hindranceAs(role));
    if (hindrances.includes(undefined))
      return inMoney(mention.pay) || mention.time
        ? 'Wrong role: another one counts more'
        : 'Misread: its currency is unclear';
    const [hindrance] = hindrances as [Hindrance];
    if (hindrance === 'role') return 'Wrong role';
    if (hindrance === 'chance') return `Limit: less than ${percent(LEAST_CHANCES[roles[0]!])}`;
    return `Limit: ${LIMITS[hindrance]}`;
  };
  const found = weighed.filter((mention) => tells(mention, () => true) || isProposed(mention));
  if (found.length === 0) {
    const isIt = ({ value, ...span }: FoundNumber) =>
      tells({ ...span, place: 0, pay: { from: value, period: 'other' } }, () => true);
    const holders = sentences.filter(({ text }) => findNumbers(text).some(isIt));
    return [...holders.map(({ text }) => `“${text}”`), '    Misread: not taken for such an amount or time'];
  }
  return found.flatMap((mention) => [
    `“${sentences[mention.place]!.text}”`,
    `    Read as ${mention.pay ? tellPay(inMoney(mention.pay) ?? { ...mention.pay, currency: undefined }) : `“${mention.time!.text}”`}; ${tellChances(mention.chances)}`,
    `    ${decide(mention)}`,
  ]);
}
