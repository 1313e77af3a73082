import type { MeetingType } from '../../src/meeting-types/meeting-types.ts';
import { BULLETS, EMPTY_CATEGORY, PARAGRAPH } from '../../src/meeting-types/note-category.ts';
import type { Store } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';
import { contentLibraries } from './content-library.ts';
import { makeMeetingType } from './meeting-types.ts';

const category = (name: string, prompt: string, manualOnly = false) => ({
  ...EMPTY_CATEGORY,
  name,
  prompt: prompt && `<p>${prompt}</p>`,
  detailLevel: name === 'Summary' ? PARAGRAPH : BULLETS,
  manualOnly,
});

const pages = (...questions: string[][]) => ({
  pages: questions.map(
    (page) => `<ul>${page.map((question) => `<li><p>${question}</p></li>`).join('')}</ul>`,
  ),
});

type Template = Partial<MeetingType> & { name: string };

const INTERVIEW: Template = {
  name: 'Candidate Interview',
  default: true,
  activityType: 'Interview',
  script: pages(
    [
      'Thank them for their time and ask whether recording is all right.',
      'What does your work look like today?',
      'What are you most proud of there?',
    ],
    ['Why would you leave?', 'What must your next role have?', 'What would make you turn an offer down?'],
    ['Which salary do you expect?', 'When could you start?', 'Explain what happens next and by when.'],
  ),
  noteTemplate: {
    email: false,
    categories: [
      category('Summary', 'Summarize who the candidate is and whether they fit.'),
      category(
        'Experience',
        'What has the candidate worked on, with which tools, and leading how many people?',
      ),
      category('Motivation', 'Why is the candidate looking, and what must the next role have?'),
      category('Salary and Notice', 'What does the candidate earn and expect, and when could they start?'),
      category('My Impression', '', true),
    ],
  },
  documentTemplates: [
    {
      name: 'Candidate Profile',
      value:
        '<h2>[Name of the candidate]</h2><h3>Experience</h3><p>[Three sentences on their experience]</p><h3>Why a change</h3><p>[Their motivation]</p><h3>Terms</h3><p>[Salary and notice period]</p>',
      upload: true,
      email: false,
    },
    {
      name: 'Thank You Mail',
      value:
        '<p>Dear [first name],</p><p>Thank you for your time on [date of the call]. This is what I noted about the next steps:</p><p>[Next steps]</p><p>If I missed anything, just answer this mail.</p><p>Kind regards,<br>[my name]</p>',
      upload: false,
      email: false,
    },
  ],
};

const INTAKE: Template = {
  name: 'Client Intake',
  activityType: 'Client Meeting',
  script: pages(
    [
      'What has to be true three months after this person starts?',
      'Which skills are a must, which are nice to have?',
    ],
    ['What is the salary range?', 'Who interviews, and in how many rounds?', 'When do we speak again?'],
  ),
  noteTemplate: {
    email: true,
    categories: [
      category('Summary', 'Summarize the position and why it is open.'),
      category('Requirements', 'List what the person must bring and what is nice to have.'),
      category('Process', 'Which interviews are planned, with whom and until when?'),
    ],
  },
  documentTemplates: [
    {
      name: 'Job Briefing',
      value:
        '<h2>Briefing for [company]</h2><h3>What we look for</h3><p>[Requirements]</p><h3>How it goes on</h3><p>[Process]</p>',
      upload: true,
      email: false,
    },
  ],
};

const REFERENCE: Template = {
  name: 'Reference Check',
  activityType: 'Reference Check',
  script: pages([
    'How did you work together?',
    'What should a new manager know?',
    'Would you hire them again?',
  ]),
  noteTemplate: {
    email: false,
    categories: [
      category('Summary', 'Summarize what the reference says.'),
      category('Strengths', 'Which strengths does the reference name, with which examples?'),
    ],
  },
};

const LIBRARY = {
  questions: [
    'What are you working on today, and for whom?',
    'Which result of the last two years are you most proud of?',
    'What must your next position have?',
    'Which salary do you expect, and when could you start?',
  ],
  documentTemplates: [
    {
      name: 'Thank You Email',
      value:
        '<p>Hi [First name],</p><p>Thank you for our conversation. This is what happens next: [Next steps]</p><p>Kind regards,<br>[My name]</p>',
    },
  ],
};

export const USUAL_TYPES = [INTERVIEW, INTAKE, REFERENCE];

/** Makes the sample team's meeting types. One of them is its creator's own. */
export function makeSampleMeetingTypes(store: Store, owner: Member, colleague: Member) {
  const [interview, intake, reference] = USUAL_TYPES.map((type) => makeMeetingType(store, owner, type));
  makeMeetingType(store, owner, {
    name: 'Executive Search Call',
    scope: 'account',
    script: INTERVIEW.script,
  });
  makeMeetingType(store, colleague, { name: 'Career Fair 2025', disabled: true });
  makeMeetingType(store, colleague, { name: 'Exit Interview', status: 'draft' });
  store.insert(contentLibraries, { teamId: owner.teamId, ...LIBRARY });
  return { interview: interview!, intake: intake!, reference: reference! };
}
