import { formatErrorMessage } from '../core/api/error-texts.ts';
import { LabelledRow } from '../ui/labelled-row.tsx';
import { type LoadOptions, type MenuOption, SearchableMenu } from '../ui/menus/searchable-menu.tsx';

interface Props {
  /** Record of the applicant-tracking system that is linked now. */
  selectedContact?: MenuOption | null;
  onSearch: LoadOptions;
  /** Receives null when the record is to be unlinked. */
  onSelect: (record: MenuOption | null) => void;
  isSaving?: boolean;
  isDisabled?: boolean;
  debounceMs?: number;
}

export function ContactRecordSelector({
  selectedContact,
  onSearch,
  onSelect,
  isSaving,
  isDisabled,
  debounceMs = 750,
}: Props) {
  const select = (record: MenuOption | null) => {
    if (!record) onSelect(null);
    else if (record.id !== selectedContact?.id) onSelect({ id: record.id, name: record.name });
  };
  return (
    <LabelledRow label="Record Name:">
      <SearchableMenu
        label="Record Name"
        placeholder="Select Connected Record"
        value={selectedContact}
        loadOptions={onSearch}
        formatFailure={formatErrorMessage}
        onChange={select}
        saving={isSaving}
        disabled={isDisabled}
        debounceMs={debounceMs}
      />
    </LabelledRow>
  );
}
