/*
 * Holds interview questions by line of work as one text, which is split into sections once, when
 * the module loads. A line that starts with "#" opens a block and lists job words separated by
 * commas; each line below it is one complete question, so a question must not be wrapped over two
 * lines. Headings overlap: "software engineer" and "data engineer" stand in early blocks and plain
 * "engineer" in a later one, so the order matters to a lookup that takes the first heading found.
 * Short words such as "ui" or "art" make sense only as whole words, since "recruiter" and "part"
 * contain them.
 */
import { sections } from '../ready-texts.ts';

/** Questions on skills, below the words that name their line of work. */
export const BY_WORK = sections(`
  # software engineer, software, developer, programmer, devops, front-end, frontend, back-end, backend, full-stack, web, qa, sre
  Which languages and tools do you work with every day, and which of them do you know best?
  Describe a system that you built: what were its parts, and why did you cut it that way?
  Tell me about a bug that was hard to find. How did you find it?
  How do you test your code, and how does it reach the users?
  What do you look for when you review a colleague’s code?
  # data scientist, data engineer, data analyst, analyst, analytics, machine learning, scientist, statistician
  Which data do you work with, and how large is it?
  Tell me about an analysis that changed a decision.
  How do you make sure that your numbers are right?
  How do you explain a result to people who don’t work with data?
  # sales, account executive, account manager, business development, bdr, sdr
  What did you sell last year, to whom, and how close did you come to your target?
  Walk me through your last deal, from the first call to the signature.
  Tell me about a deal that you lost. What did you change afterwards?
  How do you find new customers?
  # marketing, brand, content, seo, communications, copywriter
  Which campaign are you proud of, and what did it bring?
  How do you decide where the budget goes?
  How do you measure whether a message works?
  Tell me about a campaign that failed. What did you learn?
  # accountant, accounting, controller, finance, financial, auditor, bookkeeper, tax, payroll
  Which standards and systems do you work with?
  What is your part in the monthly and yearly closing?
  Tell me about a mistake in the books that you found. How did you deal with it?
  How do you explain figures to people outside finance?
  # design, designer, ux, ui, creative, art
  Show me a piece of work that you like. What was the problem, and which ways did you drop?
  How do you learn what people need?
  How do you deal with criticism of a design?
  How do you work with those who build it?
  # product manager, product owner, project manager, scrum, program manager, programme manager
  How do you decide what is done next, and what is not done at all?
  Tell me about a project that went off its plan. What did you do?
  How do you get people to agree who want different things?
  How do you know that something you delivered is good?
  # human resources, hr, recruiter, talent, people partner
  Which positions did you fill last year, and how did you find the people?
  How do you tell a manager that a wish can’t be met?
  Tell me about a conflict that you settled.
  Which figures do you watch?
  # support, customer success, customer service, customer care, help desk, call centre, call center
  What do customers ask you most often?
  Tell me about an angry customer. How did the talk end?
  How do you keep an overview when everything is urgent?
  What did you change so that fewer people had to ask?
  # nurse, doctor, physician, caregiver, carer, care assistant, care worker, medical, clinical, healthcare, therapist, pharmacist, midwife, paramedic
  Which patients do you look after, and how many at a time?
  Which certificates and licences do you hold, and until when?
  Tell me about a situation in which you had to decide quickly.
  How do you hand over at the end of a shift?
  # operations, logistics, warehouse, supply, procurement, buyer, production, driver, operator, operative, picker, packer
  What has to run every day so that your area works?
  Tell me about a delay or a breakdown. What did you do first?
  What have you made quicker or cheaper, and by how much?
  How do you see to it that everybody works safely?
  # engineer, mechanical, electrical, civil, technician, construction, architect
  Which projects have you worked on, from which phase to which?
  Which tools, standards and codes do you work with?
  Tell me about a technical problem that you solved. Which ways did you compare?
  How do you check your own work?
  # lawyer, legal, counsel, paralegal, attorney, compliance
  In which fields of law do you work, and for whom?
  Tell me about a contract or a case that was difficult. What was your part?
  How do you tell people that something can’t be done the way they want it?
  How do you keep up with changes in the law?
  # teacher, teaching, tutor, trainer, lecturer, education
  Whom do you teach, and in which subjects?
  How do you plan a lesson for people who know different amounts?
  Tell me about a learner who had given up. What did you do?
  How do you find out what has been understood?`);
/**
 * Questions that name no trade, so they fit a position for which none of the headings above has a
 * word. They form a plain list without a heading, unlike the blocks of BY_WORK, and so have to be
 * given one where a section is needed. There are four of them, as in each block but the first,
 * which has five, so a script stays about as long either way. The array is shared by all that
 * import it: adding to it or sorting it in place would change every later use, so copy it first.
 */
export const ANY_WORK = [
  'Which parts of your work do you do better than others?',
  'Which tools and methods do you use every day?',
  'Tell me about a problem at work that had no easy answer. What did you do?',
  'What do you still want to learn for this position?',
];
