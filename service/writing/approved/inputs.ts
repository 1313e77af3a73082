// What the approved texts are written from. Talks are named by their titles in the files that `talks.ts` lists.

type Kind = 'candidate' | 'client' | 'reference' | 'other';

interface Talk {
  title: string;
  kind: Kind;
  /** Where its guest is called, as two letters. */
  country: string;
  /** Members of the team, where not all are whom the file names: the others are guests then. */
  team?: string[];
}

const PHONE = 'phone-screen';
const INTAKE = 'intake-call';
const PAYROLL = 'candidate payroll manager';
const PASTRY = 'candidate pastry chef';
const NURSE = 'candidate intensive care nurse for Ireland';
const DEVELOPER = 'candidate backend developer in Berlin';
const FORKLIFT = 'candidate forklift temp';
const ANALYST = 'candidate data analyst Pune with several offers';
const DRIVER = 'candidate truck driver, Doncaster';
const CARE_HOME = 'client care home manager';
const MACHINES = 'client machine shop, Michigan';
const DENTIST = 'client dental practice, Galway';
const ASSISTANT = 'reference executive assistant';
const SITE_MANAGER = 'reference site manager';
const SOUS_CHEF = 'reference sous chef, Melbourne';
const SHIFT_MANAGER = 'reference warehouse shift manager, Ohio';
const SURVEYOR = 'candidate, chartered surveyor, Norwich, GB';
const ARCHITECT = 'candidate, Azure architect, Pune, IN';
const EXIT = 'exit talk, ward clerk leaving a clinic';
const OFFER = 'offer call, data engineer';
const DEBRIEF = 'internal round on a hire after the last interview';

export const TALKS: Talk[] = [
  { title: PHONE, kind: 'candidate', country: 'US' },
  { title: PAYROLL, kind: 'candidate', country: 'GB' },
  { title: PASTRY, kind: 'candidate', country: 'GB' },
  { title: NURSE, kind: 'candidate', country: 'IE' },
  { title: DEVELOPER, kind: 'candidate', country: 'DE' },
  { title: FORKLIFT, kind: 'candidate', country: 'CA' },
  { title: ANALYST, kind: 'candidate', country: 'IN' },
  { title: DRIVER, kind: 'candidate', country: 'GB' },
  { title: SURVEYOR, kind: 'candidate', country: 'GB' },
  { title: 'candidate, registered nurse, Dallas, US', kind: 'candidate', country: 'US' },
  { title: 'candidate, site engineer, Dubai, AE', kind: 'candidate', country: 'AE' },
  { title: ARCHITECT, kind: 'candidate', country: 'IN' },
  { title: 'candidate, IT contractor, Manchester, GB', kind: 'candidate', country: 'GB' },
  { title: 'voicemail', kind: 'candidate', country: 'US' },
  { title: INTAKE, kind: 'client', country: 'US' },
  { title: CARE_HOME, kind: 'client', country: 'GB' },
  { title: MACHINES, kind: 'client', country: 'US' },
  { title: DENTIST, kind: 'client', country: 'IE' },
  { title: 'client, care home, Exeter, GB', kind: 'client', country: 'GB' },
  { title: 'client, engineering firm, Derby, GB', kind: 'client', country: 'GB' },
  { title: ASSISTANT, kind: 'reference', country: 'GB' },
  { title: SITE_MANAGER, kind: 'reference', country: 'GB' },
  { title: SOUS_CHEF, kind: 'reference', country: 'AU' },
  { title: SHIFT_MANAGER, kind: 'reference', country: 'US' },
  { title: 'reference company that only confirms dates', kind: 'reference', country: 'GB' },
  { title: EXIT, kind: 'other', country: 'GB' },
  { title: OFFER, kind: 'other', country: 'US' },
  { title: 'feedback to a candidate after an interview, architect, rejected', kind: 'other', country: 'DE' },
  { title: 'feedback of a client on three candidates, kitchen manufacturer', kind: 'client', country: 'GB' },
  { title: 'check-in warehouse lead after four weeks', kind: 'other', country: 'GB' },
  // With several guests.
  { title: DEBRIEF, kind: 'client', country: 'GB', team: ['Ruth'] },
  { title: 'internal round: account review with numbers', kind: 'client', country: 'GB', team: ['Peter'] },
  { title: 'internal round of a recruiting team on Monday', kind: 'client', country: 'GB', team: ['Nadia'] },
];

/** Questions in the chat, by the talk after which they are asked. */
export const QUESTIONS: Record<string, string[]> = {
  [PHONE]: [
    "What's his job?",
    'What is this meeting about?',
    'Who is he?',
    'When can he start?',
    'What does he earn?',
    'Why does he want to leave?',
    'Does he know Python?',
    'Does he speak French?',
    'How many days a week would he come to the office?',
    'Is he talking to other companies?',
    'What did I promise him?',
    'Summarize the call in three bullets',
    'Write him a thank-you email',
  ],
  [PAYROLL]: [
    "What's her job?",
    'What did we talk about?',
    'Who is she?',
    'How much notice does she have to give?',
    "What's her salary expectation?",
    'Does she drive?',
    'Did she study?',
    'When is she on holiday?',
    'How many people are in her team?',
    'Any red flags?',
  ],
  [PASTRY]: [
    "What's her job?",
    'Does she need a visa?',
    'Can she work evenings?',
    'Which chef did she leave?',
  ],
  [FORKLIFT]: ['Does she speak French?', 'When can she start?', 'How does she get to work?'],
  [DEVELOPER]: [
    "What's his job?",
    'How good is his German?',
    'Does he have kids?',
    'What are his strengths?',
  ],
  [ARCHITECT]: ['How many years of experience does she have?', 'When is her last working day?'],
  [INTAKE]: ['What are the must-haves?', "What's the salary range?", 'How many interviews are there?'],
  [CARE_HOME]: [
    'Why is the position open?',
    'What fee did we agree on?',
    'Who decides?',
    'Is there parking?',
  ],
  [ASSISTANT]: ['Would he hire her again?', 'What are her weaknesses?', 'Is she discreet?'],
  [EXIT]: ['Why is she leaving?', 'What is this meeting about?'],
  [OFFER]: ['What did they offer?', 'Did she accept?'],
  [DEBRIEF]: ['Whom do they want to hire?', 'What are the next steps?'],
};

/** What people ask to be changed, by the talk and the note or document that they ask it for. */
export const EDITS: [talk: string, text: string, prompts: string[]][] = [
  [
    PHONE,
    'Salary and Notice',
    [
      'Remove the day rate',
      'Remove the notice period',
      'Remove "In the words of Daniel Brooks:"',
      'Remove the holiday',
      'Add that he speaks French',
      'Change four weeks to six weeks',
      'Make it shorter',
      'Write it as a paragraph',
    ],
  ],
  [
    PHONE,
    'Experience',
    ['Add: speaks French', 'Please add that he also speaks French.', 'Remove Airflow', 'Only two bullets'],
  ],
  [
    PHONE,
    'Candidate Profile',
    [
      'Remove the salary',
      'Remove the day rate',
      'Remove the part about his motivation',
      'Replace Daniel Brooks with D. B.',
      'Remove "Terms"',
      'Add a line saying he speaks French',
      'Translate it to German',
    ],
  ],
  [
    PHONE,
    'Thank You Mail',
    ['Add that I will call him on Monday', 'Change Dear to Hi', 'Make it friendlier'],
  ],
  [
    PAYROLL,
    'Salary and Notice',
    ['Remove the bonus', 'Remove From the transcript, which names no speaker:', 'Add she speaks French'],
  ],
  [INTAKE, 'Requirements', ['Remove the nice-to-haves', 'Add that a driving licence is needed']],
];

/** Prompts for scripts. */
export const SCRIPTS = [
  'Interview with a nurse',
  'Phone screen for a software engineer',
  'A script for a first interview with a sales manager',
  'Intake call with a new client',
  'Reference check',
  'Salary negotiation with a candidate',
  'Interview: shift pattern, driving licence',
  'Exit interview with a warehouse worker',
  'Ask about motivation and salary',
  'First call with a candidate, without questions about their age',
];

/** Prompts for templates. */
export const TEMPLATES = [
  'Thank-you email after a first interview',
  'Rejection email to a candidate after a phone screen',
  'Email to introduce a candidate to a client',
  'Short follow-up email with next steps',
  'Candidate profile for the hiring manager',
  'Job offer letter for a nurse',
  'Reference report',
  'Invitation to a second interview',
  'Candidate summary that does not mention the salary',
  'LinkedIn message to a candidate',
];

/** Prompts for notes. */
export const NOTES: [talk: string, name: string, prompts: string[]][] = [
  [
    PHONE,
    'Summary',
    [
      'Summarize the call in three bullets.',
      'At most 40 words.',
      "They shouldn't see the salary.",
      'The client should not know about the holiday.',
      'What he does, what he wants, and when he can start.',
      'Rate him from 1 to 5.',
    ],
  ],
  [PAYROLL, 'Questions', ['What did she ask?']],
  [PAYROLL, 'Red Flags', ['']],
  [CARE_HOME, 'Summary', ['Two sentences for a job ad.', 'Everything except the fee.']],
];

/** Documents after a talk: those of usual meeting types by their names, others by prompts for a template. */
export const DOCUMENTS: [talk: string, names: string[]][] = [
  [
    PHONE,
    [
      'Candidate Profile',
      'Thank You Mail',
      'Introduction of a candidate to a client',
      'Follow-up email',
      'Rejection letter',
      'Job offer letter',
      'Interview invitation',
    ],
  ],
  [PAYROLL, ['Candidate Profile', 'Candidate profile for a client']],
  [SURVEYOR, ['Candidate Profile', 'Thank-you email']],
  [INTAKE, ['Job Briefing', 'Job ad', 'Thank-you email', 'Progress report']],
  [CARE_HOME, ['Job Briefing', 'Job ad']],
  [ASSISTANT, ['Reference report']],
  [SITE_MANAGER, ['Reference report']],
  [SOUS_CHEF, ['Reference report', 'Reference letter']],
  [SHIFT_MANAGER, ['Reference report']],
  [OFFER, ['Summary of the call']],
];

/** What people type into the note on a candidate's pay and notice, in Britain. */
export const TYPED = [
  'On 165,000, 15% bonus',
  "I'm on 165,000, 15% bonus",
  '52k now, wants 60k, 3 months notice',
  'Current: £45k + car. Looking for £50-55k',
  'day rate 450, available from Monday',
  'AED 18,000 a month',
  'Earns 3,200 € per month, notice period four weeks to the end of the month',
  'wants 20 an hour',
  'Salary tbc',
];

/** What a recruiter and a candidate say, in Britain unless another country stands before it. */
export const SAID: string[][] = [
  ['What are you on at the moment?', "I'm on 165,000, 15% bonus."],
  ['And what would you want?', "I'd want 38.", "They've got 37 and overtime."],
  ['How long is your notice?', 'Three months.', "No, that's fine."],
  ['And the notice is eight weeks?', "It is, but I'd like to get it down to four."],
  ['What do you earn?', 'Eighteen thousand burns a month.'],
  ['What do you earn?', 'Eighteen thousand dear hams a month.'],
  ['AE', 'What do you earn?', 'Eighteen thousand dirhams a month.'],
  ['What do you earn?', 'Forty five, no, sorry, forty seven thousand.'],
  ['What do you earn?', "It's sixty two plus a car.", 'And what would you like?', 'Seventy, ideally.'],
  ['When could you start?', 'I could start on the first of June.', 'Great.'],
  ["What's your day rate?", 'Four hundred and fifty.', 'And when are you free?', 'From Monday.'],
  ['You said fifty thousand?', "That's right.", 'And a month of notice?', 'Yes.'],
  ['What do you earn?', "I'd rather not say.", 'The job pays fifty five.', 'That sounds good.'],
];

/** Job descriptions, by the titles in `../meeting-types/jobs/jobs.txt`. */
export const JOBS = [
  'Sous Chef',
  'Support Specialist',
  'Clinical Nurse Specialist - Respiratory',
  'Purchasing Manager',
  'Senior Data Analyst',
  'Hairdresser',
  'Forklift Driver',
  'Backend Engineer (Go)',
  'Electrician',
  'Java Developer',
  'Care Assistants',
  'Truck Driver',
];
