import { yupResolver } from '@hookform/resolvers/yup';
import { Stack, Typography } from '@mui/material';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { LONGEST_PHRASE } from '../core/text-limits.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { type Known, replaceEntry } from './entries.ts';
import {
  type CustomSpelling,
  SPELLINGS,
  type TeamList,
  useChangeTeamList,
  VOCABULARY,
  type VocabularyEntry,
} from './vocabulary.ts';

const MOST_WORDS = 6;

const LIMIT = { htmlInput: { maxLength: LONGEST_PHRASE } };

const hasAtMost = (most: number) => (text: string) => text.trim().split(/\s+/).length <= most;

interface Props<Entry> {
  teamId: string;
  /** The entry that is edited; without one a new one is added. */
  known?: Known<Entry>;
  onClose: () => void;
}

/** Saves a dialog's entry. The dialog closes when that has succeeded, else it shows the reason. */
function useSaveEntry<Entry>(list: TeamList<Entry>, { teamId, known, onClose }: Props<Entry>) {
  const { mutate, errorText } = useChangeTeamList(list, {
    success: known ? 'Updated successfully' : 'Added successfully',
    showsError: true,
  });
  const save = (entry: Entry) => {
    const change = (entries: Entry[]) => (known ? replaceEntry(entries, known, entry) : [...entries, entry]);
    return mutate({ teamId, change }, { onSuccess: onClose });
  };
  const frame = { dividers: true, onClose, submitLabel: known ? 'Save' : 'Add', error: errorText };
  return { save, frame };
}

const TERM_TEXTS = {
  add: {
    title: 'Add a Phrase',
    label: 'Phrase',
    placeholder: 'Enter a word or phrase that is often spelled incorrectly',
    missing: 'Phrase is required',
    tooLong: 'You can only add phrases with 6 words or less.',
  },
  edit: {
    title: 'Edit Word or Phrase',
    label: 'Word or phrase',
    placeholder: 'Enter a word or phrase',
    missing: 'Word or phrase is required',
    tooLong: 'You can only update phrases with 6 words or less.',
  },
};

/** Dialog that adds a term to the team's vocabulary or edits one. */
export function TermDialog(props: Props<VocabularyEntry>) {
  const { known } = props;
  const texts = TERM_TEXTS[known ? 'edit' : 'add'];
  const { save, frame } = useSaveEntry(VOCABULARY, props);
  const schema = object({
    term: string().trim().required(texts.missing).test('words', texts.tooLong, hasAtMost(MOST_WORDS)),
  });
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { term: known?.entry.term ?? '' },
  });
  return (
    <DialogFrame
      {...frame}
      title={texts.title}
      width={545}
      methods={methods}
      keptAs={`phrase ${props.teamId} ${known?.entry.term ?? ''}`}
      onSubmit={({ term }) => save({ ...(known?.entry ?? { isManual: true }), term })}
    >
      <RHFTextField
        autoFocus
        name="term"
        label={texts.label}
        placeholder={texts.placeholder}
        slotProps={LIMIT}
      />
    </DialogFrame>
  );
}

const SPELLING_TEXTS = {
  add: {
    title: 'Add Custom Spelling',
    to: 'Correct spellings',
    from: 'Enter Incorrect spellings',
    missing: 'Single word is require',
    tooLong: 'You can only add a single word',
  },
  edit: {
    title: 'Edit Custom Spelling',
    to: 'Correct Spelling',
    from: 'Enter incorrect spellings',
    missing: 'Single Word is required',
    tooLong: 'You can only update single word',
  },
};

const splitSpellings = (text: string): string[] =>
  text
    .split(',')
    .map((spelling) => spelling.trim())
    .filter((spelling) => spelling !== '');

/** Dialog that adds a spelling correction for transcripts or edits one. */
export function SpellingDialog(props: Props<CustomSpelling>) {
  const { known } = props;
  const texts = SPELLING_TEXTS[known ? 'edit' : 'add'];
  const { save, frame } = useSaveEntry(SPELLINGS, props);
  const schema = object({
    to: string().trim().required(texts.missing).test('words', texts.tooLong, hasAtMost(1)),
    from: string()
      .test('any', 'Correct spelling is required', (text = '') => splitSpellings(text).length > 0)
      .test('words', 'You can only replace phrases with 6 words or less.', (text = '') =>
        hasAtMost(MOST_WORDS)(text),
      )
      .defined(),
  });
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { to: known?.entry.to ?? '', from: known?.entry.from.join(', ') ?? '' },
  });
  return (
    <DialogFrame
      {...frame}
      title={texts.title}
      width={700}
      methods={methods}
      keptAs={`spelling ${props.teamId} ${known?.entry.to ?? ''}`}
      onSubmit={({ to, from }) => save({ to, from: splitSpellings(from) })}
    >
      <Typography sx={{ mb: 3 }}>
        Map a misspelling to its correct form. Noterra will automatically fix it in your transcripts.
      </Typography>
      <Stack direction={{ xs: 'column', sm: 'row' }} sx={{ gap: 2 }}>
        <RHFTextField autoFocus name="to" label="Correct Spelling" placeholder={texts.to} slotProps={LIMIT} />
        <RHFTextField
          name="from"
          label="Incorrect Spellings"
          placeholder={texts.from}
          helperText="Enter comma separated words and phrases."
          slotProps={LIMIT}
        />
      </Stack>
    </DialogFrame>
  );
}
