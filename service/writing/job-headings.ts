/** Part of a job description that holds what an interview asks about, or anything else. */
export type Part = 'tasks' | 'requirements' | 'others';

/** What a part of a job description tells, by its heading. The first that fits counts. */
const PARTS: [part: Part, heading: RegExp][] = [
  ['others', /^not (?:necessary|needed|required)|^(?:what )?you don['’]t need/i],
  [
    'tasks',
    /^(?:\S+ ){0,3}(?:accountabilities|dut(?:ies|y)|functions|responsibilities|result areas|tasks?)\b|^(?:about )?(?:the|this|your) (?:job|mission|position|role|work)$|^(?:job|position|role) (?:description|overview|purpose|summary)$|^(?:general|job|position|role) (?:purpose|summary)|^purpose of|day.to.day|^a day\b|^(?:this is|what['’]s) (?:the|your) job\b|^what (?:the|this) (?:job|position|role|work) (?:includes|involves|is)|^what (?:they|you)(?:['’]ll| will)?(?: be)? (?:do|own)|^(?:in this (?:position|role),? )?you(?:['’]ll| will)(?: be)?\b(?! (?:be perfect|fit|get|have|love|need)\b)|^how you(?! will be\b)/i,
  ],
  [
    'requirements',
    /^(?:\S+ ){0,3}(?:attributes|competenc(?:ies|y)|criteria|must.haves?|qualifications?|requirements?|person spec\w*)\b|^(?:core|essential|key|mandatory|required|soft|technical|your) skills|^skills\b|^(?:desirable|desired|essentials?|(?:good|nice) to have|preferred|required)\b|^we(?:['’]re| are) looking for (?:people|somebody|someone)\b|^(?:this is )?what (?:matters to us|we (?:would|['’]d) (?:like|love)|we['’]d (?:like|love)|we['’]re looking for|we are looking for|we (?:ask|expect|look for|need|want)|(?:they|you)(?:['’]ll| will| should)? (?:bring|have|know|need))|^(?:(?:the )?person|who) (?:we['’]re|we are) looking for|^who (?:should|will|would|you)\b|^(?:about )?you$|^you(?: are| bring| have| might be| need| should|['’]re)\b|^you(?:['’]ll| will) (?:be perfect|fit|have|need)\b|^your (?:background|experience|profile|strengths)|^(?:our|the) ideal|^(?:candidate )?profile$|^(?:education|experience|knowledge)(?:,| and| &|$)/i,
  ],
  [
    'others',
    /^(?:\S+ ){0,2}(?:benefits|compensation|offer|package|perks|remuneration|salary)\b|^(?:about|apply|application|contact|equal|how (?:to|we)|interested|life at|location|next steps|our|we(?!(?: are|['’]re) hiring)|what happens|what['’]s in it|what (?:do )?(?:we|you)(?:['’]ll| will)? (?:get|offer|pay)|who we are|why|working (?:at|for|hours))\b/i,
  ],
];
/** Most words of a heading that isn't marked as one. */
export const LONGEST_HEADING = 8;
/**
 * Undefined means either more than eight pieces between single blanks, where a doubled blank
 * counts as one more, or no pattern that fits. Most patterns are anchored at the start, so a
 * leading "and", "so" or "what about" has to go first: "So, what about your skills" is tested as
 * "your skills" and gives 'requirements'. The order of PARTS decides where several fit: "About the
 * role" is 'tasks', though the last pattern takes anything that begins with "about". The patterns
 * must stay without the g flag, since test() would then remember its position from one heading to
 * the next.
 */
export const partOf = (heading: string): Part | undefined =>
  heading.split(' ').length > LONGEST_HEADING
    ? undefined
    : PARTS.find(([, words]) => words.test(heading.replace(/^(?:(?:and|so),? )?(?:what about )?/i, '')))?.[0];
