/**
 * Builds one pattern that finds a job title anywhere in a text, whatever its capitals. The long
 * list is split at whitespace, so each entry has to be a single word, and a space or line break
 * just inside the quotes would add an empty alternative. The short list is joined already, and its
 * words count only behind a letter and a space: “dog walker” matches, “Walker” at the start of a
 * text doesn't. Plurals are found only where they add an “s”, so “nurses” is known but
 * “secretaries” isn't. Without a “g” flag the shared pattern keeps no position between calls of
 * test.
 */
const JOBS = `accompanist accountant actor actuary adjuster administrator adviser advisor agent ambassador analyst apprentice
  architect artist assembler assessor assistant associate attendant auditor author baker bailiff barber barista bartender
  beautician beekeeper biochemist biologist blacksmith bookkeeper bricklayer broker builder butcher butler buyer caretaker
  carer carpenter cashier caterer chaplain chauffeur chef chemist cleaner clerk coach commissioner composer compositor
  conductor conservator consultant controller cook coordinator copywriter counsel counsellor counselor courier curator
  dancer decorator demonstrator dentist designer developer dietitian director dispatcher driver economist editor educator
  electrician engineer estimator evaluator executive expert farmer fitter florist foreman fundraiser gardener geologist
  goldsmith groundskeeper groundsman guard guide hairdresser handyman headteacher host hostess housekeeper hygienist
  illustrator inspector installer instructor interpreter investigator janitor joiner journalist judge keeper labourer laborer
  lawyer leader lecturer librarian lifeguard locksmith machinist maid manager marketer mason matron mechanic mediator merchandiser
  merchant midwife miller miner modeller moderator musician nanny negotiator notary nurse nutritionist officer operative
  operator optician optometrist organiser organizer organist osteopath painter paralegal paramedic partner patternmaker
  pharmacist photographer physician physicist physiotherapist pianist picker pilot planner plasterer plumber porter postman
  practitioner principal producer professor programmer psychologist psychotherapist publicist purchaser quartermaster ranger
  receptionist recruiter registrar reporter representative researcher roofer saleswoman salesman salesperson scaffolder
  scheduler scientist seamstress secretary shepherd solicitor sommelier specialist statistician steward stockperson storekeeper
  strategist stylist supervisor surgeon surveyor tailor teacher technician technologist telemarketer teller tester therapist
  tiler toolmaker trader trainee trainer translator treasurer trustee tutor underwriter upholsterer vet veterinarian waiter
  waitress warden warehouseman watchmaker weaver welder worker writer`;
/** Words for people who work that also mean something else, and are titles only behind another word: "dog walker". */
const AFTER_OTHERS = 'aide|champion|fellow|hand|head|hero|lead|ninja|owner|president|runner|walker';

/** Words that end up in the titles of jobs rather than in anything else. */
export const JOB_TITLE = new RegExp(
  `\\b(?:(?:${JOBS.split(/\s+/).join('|')})s?|head of|(?<=[\\p{L}] )(?:${AFTER_OTHERS})s?)\\b`,
  'iu',
);
