import { readCategory } from '../sorting/read-talk.ts';
import { subjectAt } from '../sorting/subjects.ts';

/** People and companies for whom texts are, or with whom somebody talks. */
export const PEOPLE =
  '(?:agency|applicants?|bank|business|candidates?|clients?|clinic|compan(?:y|ies)|customers?|employees?|employers?|firm|hiring managers?|hospital|hotel|office|people|person|recruiters?|referees?|restaurant|school|shop|somebody|someone|staff|start-?up|trainees?|her|him|them|us)';
/** The same without companies. */
const PERSONS =
  '(?:applicants?|candidates?|clients?|customers?|employees?|employers?|hiring managers?|people|person|recruiters?|referees?|somebody|someone|staff|trainees?|her|him|them|us)';
/** People at work, who are topics as well. */
export const COLLEAGUES = '(?:boss|colleagues?|managers?|team(?: members?)?)';

/** Least chance that words ask for a subject of which people speak with recruiters. Nobody wants to be asked for pay instead of a car. */
const [LEAST_SURE, LEAST_SURE_OF_PAY, LEAST_SURE_ALONE] = [0.7, 0.96, 0.95];
const SALARY = subjectAt('Salary');

const found = new Map<string, Set<number>>();
/** Most texts of which it is remembered what they ask for. */
const MOST_FOUND = 2000;

/** Subjects that a topic's name or a question asks for, by what was learned from the titles of notes. */
export function subjectsOf(words: string): Set<number> {
  let subjects = found.get(words);
  if (!subjects) {
    const chances = readCategory(words).subjects;
    subjects = new Set(
      chances.flatMap((chance, subject) =>
        chance > (subject === SALARY ? LEAST_SURE_OF_PAY : LEAST_SURE) ? [subject] : [],
      ),
    );
    if (found.size >= MOST_FOUND) found.clear();
    found.set(words, subjects);
  }
  return subjects;
}

/** Whether a name is surely one of what recruiters speak about, though nothing says that it is a topic. */
export const isUsual = (name: string): boolean =>
  readCategory(name).subjects.some((chance) => chance > LEAST_SURE_ALONE);

/** Words that no topic's name has, but a wish that nobody here understands: "a smile", "make it friendly". */
const NO_NAME = new RegExp(
  `^(?:after|an?|another|at|by|for|from|in|no|one|some\\w*|\\d+)\\b|\\b(?:about|add|again|ago|always|answers?|anything|are|away|be|bullet\\w*|but|call|can|could|do|does|don['’]?t|each|easy|everything|follow[ -]?up|friendly|fun|funny|hard|he|headings?|how|i|if|interviewing|is|it|joke|keep|last|letter|lines|(?:e-?)?mail|make|me|mood|never|nice|not|ones?|pages?|please|put|questions?|role[- ]play|same|screen(?:ing)?|script|send|she|short|should|sentences?|style|stuff|(?<!small )talk|thanks?|that|they|things?|tone|top|tough|unfortunately|use|usual|very|warm|we|what|when|where|whether|which|who|why|will|words|would|you)\\b|^(?:brief|casual|formal|honest|informal|personal|polite|positive|professional|serious|simple|sweet|urgent|warm|welcome|whatsapp)$|^(?:(?!\\w+ of )[\\w-]+ ){0,2}${PERSONS}(?: (?:at|from|in|that|to|which|who)\\b|$)`,
  'i',
);
/** Words of a sentence: "bring a laptop", "candidate meets the CEO". */
const HAS_VERB =
  /^(?:bring|call|cancel|explain|get|give|go|help|look|prepare|repeat|show|take|tell|wait|write)\b|\w[^s]s (?:an?|her|his|my|our|the)\b/i;
const [LONGEST_NAME, MOST_WORDS] = [60, 6];

/** Whether some words can be the name of what a text is to be about. */
export const isName = (words: string): boolean =>
  words.length > 1 &&
  words.length <= LONGEST_NAME &&
  words.split(' ').length <= MOST_WORDS &&
  !HAS_VERB.test(words) &&
  !NO_NAME.test(words);
