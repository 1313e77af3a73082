import type { Store } from '../server/store.ts';
import { saveSpellings, saveVocabulary } from './vocabulary.ts';

const TERMS = [
  'Harbour Talent',
  'Tidewater Energy',
  'Applicant Tracking System',
  'Kubernetes',
  'Chief of Staff',
  'Notice period',
  'O*NET code',
  'PostgreSQL',
  'Right to work',
  'Sarbanes-Oxley',
  'Series B',
  'Total compensation',
];

/** Adds words that the sample team's transcripts should get right. */
export function addSampleWords(store: Store, teamId: string): void {
  saveVocabulary(
    store,
    teamId,
    TERMS.map((term) => ({ term, isManual: true })),
  );
  saveSpellings(store, teamId, [
    { to: 'Noterra', from: ['Notera', 'No terra'] },
    { to: 'Tidewater', from: ['Tide water', 'Tidewatter'] },
    { to: 'Kubernetes', from: ['Cooper Nettys', 'Kubernetties'] },
  ]);
}
