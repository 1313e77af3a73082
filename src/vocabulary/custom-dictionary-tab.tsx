import { Button, ListItemText, Menu, MenuItem } from '@mui/material';
import { useState } from 'react';
import { useParams } from 'react-router';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { PanelHead } from '../ui/panel-head.tsx';
import { TabSet } from '../ui/tab-set.tsx';
import { useKeptTab } from '../ui/use-kept-tab.ts';
import { SpellingDialog, TermDialog } from './entry-dialogs.tsx';
import { TeamListPanel } from './team-list-panel.tsx';
import { LinesOfText } from './team-list-table.tsx';
import { type CustomSpelling, SPELLINGS, VOCABULARY, type VocabularyEntry } from './vocabulary.ts';

const TAB_KEY = 'vocabulary-and-spellings-tab';

/** Settings page for the words and spellings that the team's transcripts should get right. */
export function CustomDictionaryTab() {
  const [selected, select] = useKeptTab(TAB_KEY);
  return (
    <>
      <PanelHead isUnderlined title="Vocabulary & Spellings">
        <AddVocabularyTermMenu />
      </PanelHead>
      <TabSet
        id="vocabulary"
        label={TAB_KEY}
        selected={selected}
        onSelect={select}
        tabs={[
          { index: 0, label: 'Team Vocabulary', content: <TeamVocabularyTab /> },
          { index: 1, label: 'Custom Spellings', content: <CustomSpellingsTab /> },
        ]}
      />
    </>
  );
}

const ADDITIONS = [
  {
    Dialog: TermDialog,
    title: 'Add Vocabulary Term',
    description: 'Add names and terms to be recognised during transcription.',
  },
  {
    Dialog: SpellingDialog,
    title: 'Add Custom Spelling',
    description: 'Fix recurring misspellings in transcriptions.',
  },
];

function AddVocabularyTermMenu() {
  const { teamId = '' } = useParams();
  const { hasScope, isLoading } = usePermissions();
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [addition, setAddition] = useState<(typeof ADDITIONS)[number]>();
  const mayEdit = hasScope('settings:member.edit');
  return (
    <>
      <ReadOnlyTooltip readOnly={!isLoading && !mayEdit}>
        <Button
          size="small"
          variant="contained"
          disabled={!mayEdit}
          aria-haspopup="menu"
          aria-expanded={anchor !== null}
          endIcon={<AppIcon icon="nrk:arrow-dropdown" />}
          onClick={(event) => setAnchor(event.currentTarget)}
        >
          Add
        </Button>
      </ReadOnlyTooltip>
      <Menu
        open={anchor !== null}
        anchorEl={anchor}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{ paper: { sx: { maxWidth: 300 } } }}
      >
        {ADDITIONS.map((one) => (
          <MenuItem
            key={one.title}
            onClick={() => {
              setAddition(one);
              setAnchor(null);
            }}
            sx={{ whiteSpace: 'normal' }}
          >
            <ListItemText
              primary={one.title}
              secondary={one.description}
              slotProps={{ primary: { sx: { fontWeight: 700 } } }}
            />
          </MenuItem>
        ))}
      </Menu>
      {addition && <addition.Dialog teamId={teamId} onClose={() => setAddition(undefined)} />}
    </>
  );
}

const termOf = ({ term }: VocabularyEntry) => term;

function TeamVocabularyTab() {
  const { teamId = '' } = useParams();
  return (
    <TeamListPanel
      list={VOCABULARY}
      info="Add industry terms, company names, or product-specific language to improve transcription accuracy. You can add single words or phrases (up to 6 words). This vocabulary is shared across your team."
      searchLabel="Search for a word or phrase"
      textOf={termOf}
      title="Words/Phrases"
      renderEditDialog={(known, onClose) => <TermDialog teamId={teamId} known={known} onClose={onClose} />}
    />
  );
}

const correctOf = ({ to }: CustomSpelling) => to;

function CustomSpellingsTab() {
  const { teamId = '' } = useParams();
  return (
    <TeamListPanel
      list={SPELLINGS}
      info="Fix recurring misspellings by mapping incorrect spellings to the correct spelling. This helps ensure consistency in your transcriptions."
      searchLabel="Search for a spelling"
      textOf={correctOf}
      title="Correct Spelling"
      columns={[
        {
          label: 'Incorrect Spellings',
          width: 'minmax(0, 1fr)',
          cell: ({ entry }) => <LinesOfText>{entry.from.join(', ')}</LinesOfText>,
        },
      ]}
      buttonsFrom="sm"
      renderEditDialog={(known, onClose) => (
        <SpellingDialog teamId={teamId} known={known} onClose={onClose} />
      )}
    />
  );
}
