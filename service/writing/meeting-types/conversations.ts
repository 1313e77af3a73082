import { asList, escapeHtml } from '../../texts/html.ts';
import { type Section, sections } from '../sections.ts';

export type { Section };

export const OPENING =
  'Thank them for their time, say how long the call takes, and ask whether recording is all right.';

/** Sections of an interview, in which "{role}" stands for the job's name. "Skills" is empty, as they differ from job to job. */
export const INTERVIEW = sections(`
  # Welcome
  ${OPENING}
  Describe the {role} position and the team in three sentences.
  # Background
  What does your work look like today?
  Which result of the last two years are you most proud of, and what was your part in it?
  How has your work prepared you for this position?
  # Skills
  # Motivation
  Why are you looking for something new?
  What must your next position have?
  What would make you turn an offer down?
  # Terms
  Which salary do you expect?
  When could you start?
  Which other talks are you in?
  # Next Steps
  What do you want to know from us?
  Explain what happens next and by when.`);

/** Any conversation, whatever it is for. */
export const TALK = sections(`
  # Opening
  ${OPENING}
  Say what the conversation is for.
  # Open Points
  What is on your mind?
  # Next Steps
  Agree on who does what, and by when.
  When do we speak again?`);

/** Sections as the page of a script. */
export const toScript = (all: Section[], role = ''): string =>
  all
    .filter(({ lines }) => lines.length > 0)
    .map(({ heading, lines }) => {
      const named = lines.map((line) => escapeHtml(line.replace('{role} ', role && `${role} `)));
      return `<h3>${escapeHtml(heading)}</h3>${asList(named)}`;
    })
    .join('');
