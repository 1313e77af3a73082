import { readFileSync } from 'node:fs';
import type { Role, Values } from '../amounts/roles.ts';
import { makeRandom } from '../learning/random.ts';
import type { ValueTalk } from './marked-talks.ts';

// Puts talks together from common questions and answers, so that each question is learned with many answers. The phrases
// stand in `phrases.txt`; "{}" is the place of a value, and "{2}" that of a second one. In a question, "{}" is another's.

/** Amounts as they are said, each with its number, and a higher one of the same kind. */
const PAYS = [
  ['thirty two', 32, 'thirty six', 36],
  ['forty one five', 41.5, 'forty eight', 48],
  ['£42,000', 42_000, '£47,000', 47_000],
  ['twenty six thousand', 26_000, 'thirty thousand', 30_000],
  ['fourteen fifty an hour', 14.5, 'sixteen an hour', 16],
  ['twelve eighty', 12.8, 'fourteen', 14],
  ['twenty two dollars an hour', 22, 'twenty six', 26],
  ['four thousand two hundred', 4200, 'four thousand eight hundred', 4800],
  ['three thousand one hundred a month', 3100, 'three thousand six hundred', 3600],
  ['ninety five thousand', 95_000, 'a hundred and ten', 110],
  ['one twenty', 120, 'one forty five', 145],
  ['fifty eight thousand euros', 58_000, 'sixty five thousand', 65_000],
  ['four fifty a day', 450, 'five hundred', 500],
  ['seventy two', 72, 'eighty to eighty five', 80],
  ['$85,000', 85_000, '$98,000', 98_000],
  ['sixty eight thousand five hundred', 68_500, 'seventy five', 75],
] as const;
const RANGES: [words: string, value: string][] = [
  ['forty to forty five thousand', '40000-45000'],
  ['between fifty five and sixty two', '55-62'],
  ['ninety', '90'],
  ['thirty eight thousand', '38000'],
  ['one twenty to one forty', '120-140'],
  ['fifteen to seventeen an hour', '15-17'],
  ['twenty eight dollars an hour', '28'],
  ['four thousand to four thousand six hundred a month', '4000-4600'],
  ['£52,000', '52000'],
  ['seventy thousand euros', '70000'],
];
const FEES: [words: string, value: string][] = [
  ['six thousand', '6000'],
  ['four thousand five hundred pounds', '4500'],
  ['twelve thousand dollars', '12000'],
  ['eight and a half thousand', '8500'],
  ['€9,000', '9000'],
  ['fifteen thousand', '15000'],
];
const NOTICES =
  'four weeks|three months|a month|two weeks|one month|six weeks|eight weeks|two months|a week|thirty days|twelve weeks|six months|one calendar month'.split(
    '|',
  );
const STARTS =
  'on the first of June|in September|from the third of March|next Monday|in six weeks|after Easter|at the beginning of October|mid January|in two weeks|immediately|not before August|from the fifteenth|straight away|by the end of April|in the new year|tomorrow|September|August|May|January|the first of March|the fifteenth of June'.split(
    '|',
  );
const YES = ['Okay.', 'Great.', 'Right.', 'Perfect, thanks.', 'Got it.', ''];

const phrases = new Map(
  readFileSync(new URL('./phrases.txt', import.meta.url), 'utf8')
    .split(/^# /m)
    .slice(1)
    .map((part) => {
      const [name = '', ...lines] = part.trim().split('\n');
      return [name, lines];
    }),
);

/** Talks with the values that they tell, which are the same each time. */
export function composeTalks(count: number): ValueTalk[] {
  const random = makeRandom(11);
  const pick = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]!;
  return Array.from({ length: count }, (_, index) => {
    const isClient = index % 4 === 0;
    const side = isClient ? 'client' : 'candidate';
    const [now, nowValue, wanted, wantedValue] = pick(PAYS);
    const lines: ValueTalk['lines'] = [];
    const values: Values = {};
    const phrase = (name: string) => pick(phrases.get(`${side} ${name}`)!);
    /** An amount that is none of the guest's values, though it may be asked or told beside them. */
    const another = () =>
      pick(PAYS.filter(([one, , other]) => ![one, other].some((own) => [now, wanted].includes(own))))[0];
    const fill = (text: string, first: string = another(), second = '') => {
      const filled = text
        .replace('{}', first)
        .replace('{2}', second)
        .replace('{notice}', () => pick(NOTICES))
        .replace('{at}', () => pick(STARTS));
      return filled.charAt(0).toUpperCase() + filled.slice(1);
    };
    const add = (topic: string, answer: string) => {
      const reaction = lines.length > 0 && random() < 0.4 ? pick(YES) : '';
      lines.push(
        { by: 'R', text: `${reaction} ${fill(phrase(`asks ${topic}`))}`.trim() },
        { by: 'G', text: answer },
      );
    };
    /** The guest asks, and what the recruiter answers is none of the guest's values. */
    const addJob = () => {
      const [low, , high] = pick(PAYS);
      const answer = phrase('says of the job');
      lines.push({ by: 'G', text: phrase('asks of the job') }, { by: 'R', text: fill(answer, low, high) });
    };
    /** What the guest tells of somebody else's is none of the guest's values either. */
    const addOthers = () => {
      const text = fill(phrase('tells of others'));
      const last = lines.at(-1);
      // Who has just told their own may go on with it: "Fifty one. The trainees are on forty two now."
      if (last?.by === 'G' && random() < 0.6) last.text += ` ${text}`;
      else lines.push({ by: 'G', text });
    };
    /** A start that only the recruiter names, and to which nobody agrees. */
    const addOpenStart = () =>
      lines.push(
        { by: 'R', text: fill(phrase('is offered a start')) },
        { by: 'G', text: phrase('leaves it open') },
      );
    const tell = (role: Role, words: string, value: string) => {
      add(role, fill(phrase(`says ${role}`), words));
      values[role] = [value];
    };

    /** Whether nothing else is asked, so that nothing else tells what is meant. */
    const isAlone = random() < 0.35;
    const topics: Record<string, () => void> = isClient
      ? {
          pays: () => {
            if (random() < 0.7) return tell('pays', ...pick(RANGES));
            add('pays', fill(phrase('says both'), now, wanted));
            values.pays = [`${nowValue}-${wantedValue}`];
          },
          start: () => ((at) => tell('start', at, at))(pick(STARTS)),
          fee: () => tell('fee', ...pick(FEES)),
        }
      : {
          pay: () => {
            if (random() < 0.2) {
              add(pick(['now', 'wanted']), fill(phrase('says both'), now, wanted));
              Object.assign(values, { now: [String(nowValue)], wanted: [String(wantedValue)] });
              return;
            }
            const isOfNow = random() < (isAlone ? 0.4 : 0.7);
            if (isOfNow) tell('now', now, String(nowValue));
            if (isAlone ? !isOfNow : random() < 0.85) tell('wanted', wanted, String(wantedValue));
          },
          notice: () => ((time) => tell('notice', time, time))(pick(NOTICES)),
          start: () => ((at) => tell('start', at, at))(pick(STARTS)),
        };
    const share = 0.35 + 0.6 * random();
    const order = isAlone ? [pick(Object.keys(topics))] : Object.keys(topics).filter(() => random() < share);
    const more = isClient || random() < 0.6 ? ['other', 'other'] : ['other', 'job'];
    if (random() < 0.3) more.pop();
    if (random() < 0.4) more.push('others');
    if (random() < 0.25) more.push('meeting');
    if (random() < 0.3) more.push('else');
    if (!isClient && !order.includes('start') && random() < 0.5) more.push('open start');
    for (const topic of isAlone ? order : [...order, ...more].sort(() => random() - 0.5)) {
      // When people meet is no start, and what somebody else offers is no pay.
      if (['other', 'meeting', 'else'].includes(topic)) add(topic, fill(phrase(`says ${topic}`)));
      else if (topic === 'job') addJob();
      else if (topic === 'others') addOthers();
      else if (topic === 'open start') addOpenStart();
      else topics[topic]!();
    }
    return { title: side, isClient, country: '', lines, values };
  });
}
