/** A name or term that transcripts are to get right. */
export interface VocabularyEntry {
  term: string;
  /** A member has added it. */
  isManual?: boolean;
}

/** A correct spelling and the wrong ones that it takes the place of in transcripts. */
export interface CustomSpelling {
  to: string;
  from: string[];
}
