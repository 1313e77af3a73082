import { PARAGRAPH } from '../../src/meeting-types/note-category.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { hasText } from '../../src/ui/text.ts';
import { asList, escapeHtml, plainText } from './html.ts';
import { FROM_SAMPLE } from './kept-parts.ts';
import { NOTHING_FOUND, type TeamTexts } from './passages.ts';
import { joinNeighbours, quote } from './quote.ts';
import { namesPay, thingsIn } from './read-question.ts';
import { type Remark, remarksOf, shareOf, worthOf } from './remarks.ts';
import { readCategory } from './sorting/read-talk.ts';
import { kinOfNotes, MAIN_SUBJECTS, SIDES, type Side, SUBJECTS, subjectAt } from './sorting/subjects.ts';
import { isNamed } from './speakers.ts';
import { tellingWords } from './telling-words.ts';

/**
 * Limits in words for the remarks in all notes together. A short talk has room for nearly all that matters, and the notes of
 * an hour are read in three minutes.
 */
const [MOST_WORDS, MOST_WORDS_OF_LONG_TALK] = [450, 560];
/** Words that an overview has for who somebody is. */
const MOST_WORDS_OF_MAIN = 25;
/** Number of remarks up to which all are taken for notes. */
const FEW_REMARKS = 6;
/** Number of remarks from which on notes get more room, and words that each one adds. Half an hour has some hundred. */
const [LONG_TALK, MORE_WORDS] = [60, 3];
/** Limit for what an overview repeats of the other notes. */
const MOST_REPEATED_WORDS = 90;
/** Least probability with which a remark should stand in a note. */
const LEAST_WORTH = 0.15;
/** The same where it fits in no note but an overview. */
const LEAST_WORTH_OF_REST = 0.3;
/** Least fit of a remark in a note, and the same where no overview takes what fits nowhere. */
const [LEAST_FIT, LEAST_FIT_OF_NEAREST] = [0.5, 0.35];
/** How nearly a remark has to fit another note as well as the best one to stand in both. */
const AS_GOOD = 0.9;
/** Fit below which a remark may well belong elsewhere, so that an overview tells it, too. */
const SURE_FIT = 0.8;

type Category = Pick<MeetingNote, '$id' | 'name' | 'prompt' | 'detailLevel'>;

const lengthOf = (remarks: Remark[]) => remarks.reduce((sum, { text }) => sum + text.split(' ').length, 0);

/** The remarks that are worth most, as many as have room. */
function chooseBest(remarks: Remark[], mostWords: number): Remark[] {
  let room = mostWords;
  return remarks
    .toSorted((a, b) => worthOf(b) - worthOf(a))
    .filter((remark) => {
      room -= lengthOf([remark]);
      return room >= 0;
    });
}

/** What a category asks for. */
interface Wanted {
  subjects: number[];
  overview: number;
  /** Words of what is said in the way that it asks for. */
  tone?: RegExp;
  /** Words of the title, and those of them for things that no subject covers, as "Uniform" is. */
  words: Set<string>;
  things: Set<string>;
  /** Whether it asks for such a thing alone, and somebody spoke of it. */
  isThingAlone: boolean;
}

const hasAny = (words: Set<string>, wanted: Set<string>) => [...wanted].some((word) => words.has(word));

/** Titles that ask only for what is said in a certain way, with the words of those who say it so. */
const TONES: [title: RegExp, said: RegExp][] = [
  [
    /\b(?:bonus|desirables?|extras?|nice|on top|optional|plus|pluses|preferred|wish ?list|would (?:help|love))\b/i,
    /\b(?:advantage|bonus|gold|great|handy|help|helps|ideally|love|nice|plus|prefer)\b/i,
  ],
  [
    /\b(?:deal ?breakers?|don['’]t|knock ?outs?|never|no[ -]?gos?|rules? out|won['’]t)\b/i,
    /\b(?:anybody who|can['’]t|don['’]t want|never|no|nobody|not|say no|won['’]t)\b/i,
  ],
];
/** How much better or worse a remark fits where its tone is asked for. */
const [IN_TONE, OUT_OF_TONE] = [2, 0.3];

/** How well a remark fits under a title that names it, and under one that names a thing like "Uniform" that it is about. */
const [FIT_OF_NAMED, FIT_OF_THING] = [0.5, 0.6];
/** Least probability with which a category asks for a subject. */
const ASKED = 0.3;

/** How well a category suits a remark: by itself, and compared with others that ask for its subject, too. */
interface Fit {
  alone: number;
  compared: number;
}

function fitsOf({ shares, words, question, text }: Remark, categories: Wanted[]): Fit[] {
  const asked = shares.map((_, place) => categories.reduce((sum, { subjects }) => sum + subjects[place]!, 0));
  return categories.map((category) => {
    if (isOverview(category)) return { alone: 0, compared: 0 };
    const { subjects, tone, words: title, things, isThingAlone } = category;
    const named = [...title].filter((word) => words.has(word)).length;
    const isOfThing = hasAny(words, things);
    if (isThingAlone && !isOfThing) return { alone: 0, compared: 0 };
    const isNamed = named > 0 && named * 2 >= title.size;
    const least = isOfThing ? FIT_OF_THING : isNamed ? FIT_OF_NAMED : 0;
    const ofTone = tone && (tone.test(`${question} ${text}`) ? IN_TONE : OUT_OF_TONE);
    const suits = (weigh: (place: number) => number) => {
      const sum = shares.reduce((all, share, place) => all + share * subjects[place]! * weigh(place), 0);
      return Math.max(sum * (ofTone ?? 1), least);
    };
    return { alone: suits(() => 1), compared: suits((place) => 1 / (asked[place]! || 1)) };
  });
}

/** Whose talk it is, by the subjects of what is said. */
function sideOf(remarks: Remark[]): Side {
  const sizes = SIDES.map((side) => {
    const subjects = [...SUBJECTS.keys()].filter(
      (place) => 'side' in SUBJECTS[place]! && SUBJECTS[place].side === side,
    );
    return remarks.reduce((sum, remark) => sum + shareOf(remark, subjects), 0);
  });
  return SIDES[sizes.indexOf(Math.max(...sizes))]!;
}

/** Has categories also take what belongs to their subjects and no other category asks for. */
function adopt(categories: Wanted[]): Wanted[] {
  const isAsked = (subject: number) => categories.some(({ subjects }) => subjects[subject]! > ASKED);
  return categories.map((category) => {
    const subjects = [...category.subjects];
    for (const [subject, others] of kinOfNotes)
      for (const other of others)
        if (!isAsked(other)) subjects[other] = Math.max(subjects[other]!, category.subjects[subject]!);
    return { ...category, subjects };
  });
}

const isOverview = ({ overview }: Pick<Wanted, 'overview'>) => overview > 0.5;

/** What matters most of what stands in other notes: who it is about, what may have been sorted wrongly, and then the best. */
function repeatBest(unsure: Remark[], sure: Remark[]): Remark[] {
  const main = [...unsure, ...sure].filter((remark) => shareOf(remark, MAIN_SUBJECTS) > 0.5);
  const repeated = chooseBest(main, MOST_WORDS_OF_MAIN);
  let room = MOST_REPEATED_WORDS;
  for (const some of [unsure, sure]) {
    const more = chooseBest(
      some.filter((remark) => !repeated.includes(remark)),
      room,
    );
    room -= lengthOf(more);
    repeated.push(...more);
  }
  return repeated;
}

/** What a category asks for. Each of several questions asks for subjects of its own, which together would hide each other. */
function readPrompt(name: string, prompt: string, side: Side): Pick<Wanted, 'subjects' | 'overview'> {
  const whole = readCategory(name, prompt, side);
  const questions = prompt.split(/\n|(?<=[?;])\s+/).filter((line) => line.includes(' '));
  if (questions.length < 2) return whole;
  const each = questions.map((question) => readCategory('', question, side).subjects);
  const subjects = whole.subjects.map((chance, place) => Math.max(chance, ...each.map((own) => own[place]!)));
  return { ...whole, subjects };
}

/** Share of small talk with which a remark still opens an overview. */
const MOST_SMALL_TALK = 0.3;

/** Remarks without the small talk before the first that tells something. */
function withoutChat(remarks: Remark[]): Remark[] {
  const smallTalk = [subjectAt('Small talk')];
  const first = remarks.findIndex((remark) => shareOf(remark, smallTalk) < MOST_SMALL_TALK);
  return remarks.slice(Math.max(first, 0));
}

const [SALARY, OUR_TERMS, NEXT_STEPS] = [
  subjectAt('Salary'),
  subjectAt('Our terms'),
  subjectAt('Next steps'),
];

/** What the categories of a meeting ask for, that of a note first. */
function readAll(note: Category, { meetingNotes }: TeamTexts, remarks: Remark[]): Wanted[] {
  const side = sideOf(remarks);
  const read = ({ name, prompt }: Category): Wanted => {
    const things = new Set(thingsIn(name).keys());
    const isMentioned = remarks.some(({ words }) => hasAny(words, things));
    const wanted = readPrompt(name, plainText(prompt), side);
    // What somebody earns says nothing of a company car or a uniform.
    if (things.size > 0 && !isMentioned && !namesPay(`${name} ${plainText(prompt)}`))
      wanted.subjects[SALARY] = 0;
    return {
      ...wanted,
      words: tellingWords(name),
      things,
      isThingAlone: !hasText(prompt) && isMentioned,
      tone: TONES.find(([title]) => title.test(name))?.[1],
    };
  };
  const others = (meetingNotes ?? []).filter(({ $id, manualOnly }) => $id !== note.$id && !manualOnly);
  return adopt([note, ...others].map(read));
}

/** Remarks for a note. Each remark stands where it fits best, and what matters most in an overview, too. */
function remarksFor(all: Remark[], note: Category, meeting: TeamTexts): Remark[] {
  const categories = readAll(note, meeting, all);
  const hasOverview = categories.some(isOverview);
  const least = hasOverview ? LEAST_FIT : LEAST_FIT_OF_NEAREST;
  const byNote = categories.map((): Remark[] => []);
  const [rest, unsure, sure]: [Remark[], Remark[], Remark[]] = [[], [], []];
  // Whoever says hardly a word means it.
  const isTry = all.length <= FEW_REMARKS;
  for (const remark of isTry ? all : all.filter(({ worth }) => worth[1] >= LEAST_WORTH)) {
    const fits = fitsOf(remark, categories);
    const [best] = fits.toSorted((a, b) => b.compared - a.compared) as [Fit];
    if (best.alone > least) {
      // Notes that ask for the same, as "Pay" and "Compensation" do, both hold it.
      for (const [place, { compared }] of fits.entries())
        if (compared > best.compared * AS_GOOD) byNote[place]!.push(remark);
      (best.alone < SURE_FIT ? unsure : sure).push(remark);
    } else if (isTry || remark.worth[1] > LEAST_WORTH_OF_REST) rest.push(remark);
  }
  const more = MORE_WORDS * Math.max(0, all.length - LONG_TALK);
  const mostWords = Math.min(MOST_WORDS + more, MOST_WORDS_OF_LONG_TALK);
  const chosen = new Set(chooseBest([...new Set([...byNote, hasOverview ? rest : []].flat())], mostWords));
  const [own, left, likely, certain] = [byNote[0]!, rest, unsure, sure].map((remarks) =>
    remarks.filter((remark) => chosen.has(remark)),
  ) as [Remark[], Remark[], Remark[], Remark[]];
  if (!isOverview(categories[0]!)) return own;
  return withoutChat([...left, ...repeatBest(likely, certain)].sort((a, b) => a.place - b.place));
}

/**
 * Note made of what was said on a category's subject, marked as quotes. Says so where nothing was found; empty without a
 * transcript.
 */
export function noteFromTalk(note: Category, meeting: TeamTexts): string {
  // The team's own words count where it tells what it will do, or what it charges.
  const ofTeam = [NEXT_STEPS, OUR_TERMS];
  const remarks = remarksOf(meeting).filter((remark) => !remark.isTeam || shareOf(remark, ofTeam) > 0.5);
  if (remarks.length === 0) return '';
  const found = joinNeighbours(remarksFor(remarks, note, meeting));
  if (found.length === 0) return NOTHING_FOUND;
  const speakers = new Set(found.map(({ speaker }) => speaker));
  const [only] = speakers.size === 1 && !meeting.isSample ? speakers : [];
  const lines = found.map((remark) => escapeHtml(quote(remark, only === undefined ? remark.speaker : '')));
  const title =
    only && isNamed(only) ? `<p>In the words of ${escapeHtml(only)}:</p>` : '<p>From the transcript:</p>';
  const content =
    note.detailLevel === PARAGRAPH ? lines.map((line) => `<p>${line}</p>`).join('') : asList(lines);
  return (meeting.isSample ? FROM_SAMPLE : title) + content;
}
