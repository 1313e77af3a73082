import { Button, MenuItem, Stack, TextField } from '@mui/material';
import type { ReactNode } from 'react';
import { ChoiceFilterPill } from '../../ui/filters/choice-filter-pill.tsx';
import { FiltersHead, FullWindowDialog } from '../../ui/filters/filters-dialog.tsx';
import { OptionsFilterPill } from '../../ui/filters/options-filter-pill.tsx';
import { FieldLabel } from '../../ui/form/field-label.tsx';
import { MultiSelectField } from '../../ui/menus/option-menu.tsx';
import type { SelectOption } from '../../ui/select-option.ts';
import { SORT_OPTIONS, STATUS_FILTER_OPTIONS, type TypeFilters, type TypeSortOrder } from './type-filters.ts';

interface Props {
  filters: TypeFilters;
  setFilters: (change: Partial<TypeFilters>) => void;
  /** Members offered in the filter "Made by", which is absent without them. */
  creators?: SelectOption[];
}

interface PillProps {
  label: string;
  'aria-label': string;
  options: SelectOption[];
  chosen: string[];
  onChoose: (chosen: string[]) => void;
}

/** A filter's pill. No choice counts as every choice: both let all types pass. */
function ChoicePill({ options, chosen, onChoose, ...pill }: PillProps) {
  const isAll = chosen.length === 0 || chosen.length === options.length;
  return (
    <OptionsFilterPill
      {...pill}
      chip={isAll ? 'All' : chosen.length}
      options={options}
      value={isAll ? options.map(({ value }) => value) : chosen}
      onChange={onChoose}
      showSearch={false}
    />
  );
}

/** The filters as pills, for wide windows. */
export function FilterPills({ filters, setFilters, creators }: Props) {
  return (
    <>
      {creators && (
        <ChoicePill
          label="Made by"
          aria-label="filter-creator"
          options={creators}
          chosen={filters.creators}
          onChoose={(chosen) => setFilters({ creators: chosen })}
        />
      )}
      <ChoicePill
        label="Type"
        aria-label="filter-type"
        options={STATUS_FILTER_OPTIONS}
        chosen={filters.statuses}
        onChoose={(statuses) => setFilters({ statuses })}
      />
      <ChoiceFilterPill
        options={SORT_OPTIONS}
        filterValue={filters.sortOrder}
        setFilterValue={(sortOrder) => setFilters({ sortOrder })}
      />
    </>
  );
}

const valuesOf = (options: SelectOption[]) => options.map(({ value }) => value);

const Field = ({ label, children }: { label: string; children: ReactNode }) => (
  <div>
    <FieldLabel>{label}</FieldLabel>
    {children}
  </div>
);

interface DialogProps extends Props {
  open: boolean;
  onClose: () => void;
  onReset: () => void;
}

/** The same filters as a dialog, for narrow windows; each takes effect at once. */
export function MeetingTypesFiltersDialog({
  open,
  onClose,
  onReset,
  filters,
  setFilters,
  creators,
}: DialogProps) {
  return (
    <FullWindowDialog open={open} onClose={onClose}>
      <FiltersHead onClose={onClose} />
      <Stack sx={{ gap: 2, p: 2 }}>
        {creators && (
          <Field label="Made by">
            <MultiSelectField
              label="Made by"
              options={creators}
              value={filters.creators}
              onSelect={(chosen) => setFilters({ creators: valuesOf(chosen) })}
            />
          </Field>
        )}
        <Field label="Type">
          <MultiSelectField
            label="Type"
            options={STATUS_FILTER_OPTIONS}
            value={filters.statuses}
            onSelect={(chosen) => setFilters({ statuses: valuesOf(chosen) })}
          />
        </Field>
        <Field label="Sort by">
          <TextField
            select
            fullWidth
            size="small"
            value={filters.sortOrder}
            onChange={({ target }) => setFilters({ sortOrder: target.value as TypeSortOrder })}
            slotProps={{ select: { SelectDisplayProps: { 'aria-label': 'Sort by' } } }}
          >
            {SORT_OPTIONS.map(({ label, value }) => (
              <MenuItem key={value} value={value}>
                {label}
              </MenuItem>
            ))}
          </TextField>
        </Field>
        <Button fullWidth variant="outlined" color="error" onClick={onReset}>
          Clear Filters
        </Button>
      </Stack>
    </FullWindowDialog>
  );
}
