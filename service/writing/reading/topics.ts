const LONGEST_TOPIC = 60;
const MOST_TOPICS = 8;
const LEAD =
  /\b(?:about|cover(?:s|ing)?|focus(?:ed|ing|ses)? on|including|mention(?:s|ing)?|(?<!ing )with(?! (?:(?:an?|both|her|his|my|one|our|some|the|their|three|two) (?!few |focus|headings|questions?|parts?|sections?)|colleagues|people)))\s+/i;
/** Words about a text's form, or such as only lead to a topic. */
const FORM =
  /^(?:(?:clear|short|some|a few|\d+|questions?|sections?|parts?|headings?|bullets?|bullet points?|on|about|for|the|a|an|their|his|her|our|its)\s+)+/i;
const FORM_ALONE = /^(?:headings?|bullets?|bullet points?|sections?|questions?|titles?|it|them|\d+)$/i;

/** Topics that a prompt names after words such as "about" or "including". */
export function namedTopics(prompt: string): string[] {
  const [, ...named] = prompt.split(LEAD);
  const topics = named
    .flatMap((part) =>
      part
        .replace(/(?:[.!?;:]|\bwithout\b).*$/s, '')
        .split(/\s*(?:,|(?<!\bhealth |\bprofit |\bsales )\band\b|\bor\b|&)\s*/i),
    )
    .map((topic) => topic.replace(FORM, '').trim())
    .filter((topic) => topic.length > 1 && topic.length <= LONGEST_TOPIC && !FORM_ALONE.test(topic));
  return [...new Set(topics)].slice(0, MOST_TOPICS);
}
