import type { Mention } from '../amounts/mentions.ts';
import type { Spoken } from '../reading/talk-sentences.ts';

// What others earn, and what is only proposed, stands in a talk in the same words as what a guest tells of themselves.

/** Where a sentence goes on to something else. */
const PARTS = /[.,;:!?…]\s| (?:and|but|so|because|though|although|whereas|while) /;

/** People of whom a candidate tells, at the beginning of what is told of them. */
const OTHERS =
  /^\W*(?:(?:and|but|even|oh|so|well),? )*(?:(?:a|an|another|(?:most|one|some) of (?:my|our|the)|my|our|the other|the) )(?:\w+ ){0,2}?(?:boyfriend|brother|buddy|colleagues?|cousin|coworkers?|dad|daughter|father|flatmate|friends?|girlfriend|husband|lads?|mates?|missus|mother|mum|neighbou?r|partner|sister|son|wife)\b(?!.*\b(?:I|me|mine)\b)/i;

/** Whether an amount or a time is plainly that of somebody else. */
export function isOfAnother(text: string, { start, end }: Mention): boolean {
  const part = `${text.slice(0, start).split(PARTS).at(-1)}${text.slice(start, end)}${text.slice(end).split(PARTS)[0]}`;
  return OTHERS.test(part);
}

/** Answers by which somebody agrees. “Okay” may only mean that it was heard. */
const AGREES =
  /^\W*(?:(?:ah|oh|well),? )?(?:absolutely|agreed|aye|brilliant|correct|deal|definitely|done|exactly|excellent|fine|good|grand|great|happy|i (?:can|could)|i would(?=[.,!]|$)|i['’](?:d|ll) (?:be there|take)|ideal|it (?:is|does)|lovely|no problem|of course|perfect|sounds|spot on|suits|sure|that (?:works|would)|that['’](?:d|s|ll)|works|yeah|yep|yes|yup)\b|\b(?:suits me|works for me|i can (?:do|make)|(?:fine|good|great|perfect) (?:for|with|by) me)\b/i;

/** Start that is the job's, whoever names it: "They need somebody from the first of June." */
const OF_JOB =
  /\byou['’]d (?:be|start)\b|\b(?:client|company|contract|job|position|role|start(?: date)?|they|training)(?:['’]d| can| could| would)? (?:be(?:gins?)?|is|likes?|needs?|starts?|wants?)\b/i;

/** Furthest sentence that still replies to a proposal. */
const FURTHEST_REPLY = 12;

/**
 * Whether something holds that was only asked or proposed. What the guest says does; what the recruiter says does once the
 * guest agrees. Where nobody knows who speaks, a candidate's start has to be more than the job's.
 */
export function isSettled(sentences: Spoken[], mention: Mention, isClient: boolean): boolean {
  const place = mention.correctedAt ?? mention.place;
  const { text, isTeam, line, speaker } = sentences[place]!;
  const isOfJob = !isClient && speaker === '' && mention.time && OF_JOB.test(text);
  if (!isTeam && !isOfJob && !text.endsWith('?')) return true;
  const next = sentences.slice(place + 1, place + 1 + FURTHEST_REPLY);
  const at = isTeam ? next.findIndex((other) => other.line !== line && !other.isTeam) : 0;
  return at >= 0 && next[at] !== undefined && AGREES.test(next[at].text);
}
