/** Plan of one note, in a meeting type or a single meeting. */
export interface NoteCategoryTemplate {
  name: string;
  /** HTML prompt from which the service writes the category's note. */
  prompt: string;
  /** Value of the note style, or `NO_STYLE`. */
  detailLevel: number;
  manualOnly: boolean;
  externalFieldIds: string[];
}

export const LONGEST_CATEGORY_NAME = 255;
/** Most characters of a prompt, markup included. */
export const LONGEST_NOTE_PROMPT = 6000;

export const NO_STYLE = -1;
export const BULLETS = 0.5;
export const PARAGRAPH = 1;

/** The note styles to choose from. How a note gets its style stands in the service, in `writing/notes/restyle.ts`. */
export const DETAIL_BUTTONS = [
  { value: BULLETS, label: 'Bullets', icon: 'material-symbols:format-list-bulleted' },
  { value: PARAGRAPH, label: 'Paragraph', icon: 'material-symbols:notes' },
] as const;

/** Largest value of a style. Other values below it are taken too, and change nothing. */
export const LARGEST_STYLE = Math.max(...DETAIL_BUTTONS.map(({ value }) => value));

export type NoteStyle = (typeof DETAIL_BUTTONS)[number]['value'];

export const EMPTY_CATEGORY: NoteCategoryTemplate = {
  name: '',
  prompt: '',
  detailLevel: BULLETS,
  manualOnly: false,
  externalFieldIds: [],
};
