import { Box, Checkbox, Divider, FormControlLabel, Paper, Skeleton, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useState } from 'react';
import { formatRefusal } from '../core/format-refusal.ts';
import { ReadOnlyTooltip } from '../core/permissions.tsx';
import { WithoutModel } from '../core/without-model.tsx';
import { FIELDS_INTEGRATION_KEYS } from '../integrations/integration-catalog.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { EditFieldDialog } from './edit-field-dialog.tsx';
import { FieldCheckboxRow } from './field-checkbox-row.tsx';
import { useFieldChoices } from './field-choices.ts';
import {
  arePreliminary,
  type FieldSuggestion,
  type FieldValue,
  useMeetingFieldSuggestions,
  useUpdateMeetingFields,
} from './fields.ts';

interface Props extends MeetingIds {
  /** Id of the linked record. It begins with the key of the system that holds it. */
  externalContactId: string;
  readOnly: boolean;
}

/** Tab with the values that a meeting proposes for the fields of its linked record. */
export function FieldsTab(props: Props) {
  const isServed = FIELDS_INTEGRATION_KEYS.some((key) => props.externalContactId.startsWith(key));
  return (
    <Paper component="section" aria-label="Database Fields" sx={{ p: 2 }}>
      {isServed ? (
        <RecordFields key={props.externalContactId} {...props} />
      ) : (
        <Typography sx={{ py: 4, textAlign: 'center' }}>Fields are not available at the moment.</Typography>
      )}
    </Paper>
  );
}

const isSame = (one?: FieldValue, other?: FieldValue) =>
  JSON.stringify(one ?? null) === JSON.stringify(other ?? null);

const NOT_FETCHED = 'Unable to fetch fields suggestions. Please try again later.';

function RecordFields({ readOnly, ...record }: Props) {
  const { showAlert } = useAlertContext();
  const { data, error, refetch } = useMeetingFieldSuggestions(record);
  const [edited, setEdited] = useState<FieldSuggestion>();
  const { fields, ticked, toggle, tickAll, correct, settle } = useFieldChoices(
    data ?? [],
    `${record.meetingId}-${record.externalContactId}`,
  );
  const update = useUpdateMeetingFields(record);

  const save = () => {
    const chosen = fields
      .filter(({ id }) => ticked.has(id))
      .map(({ suggested, ...field }) => ({
        ...field,
        basis: field.value,
        value: suggested === undefined ? field.value : suggested,
      }));
    update.mutate(chosen, {
      onSuccess: () => {
        settle(chosen);
        // A ticked field without another value stays as it is.
        const changed = chosen.filter(({ value, basis }) => !isSame(value, basis));
        if (changed.length > 0) showAlert(`${changed.length} fields updated successfully.`, 'success');
        else showAlert('The chosen fields have these values already.', 'info');
      },
    });
  };

  if (!data && error) {
    return <NotLoaded message={formatRefusal(error, NOT_FETCHED)} onRetry={refetch} />;
  }
  if (!data) return <FieldsSkeleton />;
  return (
    <>
      <FieldsTabHeader
        count={fields.length}
        tickedCount={ticked.size}
        readOnly={readOnly}
        isSaving={update.isPending}
        onTickAll={tickAll}
        onSave={save}
      />
      <Divider sx={{ my: 1 }} />
      <WithoutModel>
        Proposed are salaries, notice periods, start dates and what a note names, as in “Job Title: Editor”.
      </WithoutModel>
      {fields.map((field) => (
        <FieldCheckboxRow
          key={field.id}
          field={field}
          isTicked={ticked.has(field.id)}
          readOnly={readOnly}
          onToggle={() => toggle(field.id)}
          onEdit={() => setEdited(field)}
        />
      ))}
      {arePreliminary(data) && (
        <Typography role="status" variant="body2" sx={{ mt: 2, color: 'text.secondary' }}>
          The language model is still reading this meeting. What it proposes then appears here by itself.
        </Typography>
      )}
      {edited && (
        <EditFieldDialog
          meetingId={record.meetingId}
          field={edited}
          onClose={() => setEdited(undefined)}
          onUpdate={(value) => correct(edited.id, value)}
        />
      )}
    </>
  );
}

interface HeaderProps {
  count: number;
  tickedCount: number;
  readOnly: boolean;
  isSaving: boolean;
  onTickAll: (isOn: boolean) => void;
  onSave: () => void;
}

function FieldsTabHeader({ count, tickedCount, readOnly, isSaving, onTickAll, onSave }: HeaderProps) {
  const canHover = useMediaQuery('(hover: hover)', { noSsr: true });
  const areAllTicked = tickedCount === count;
  return (
    <Stack
      direction="row"
      sx={{ flexWrap: 'wrap', alignItems: 'flex-start', justifyContent: 'space-between', gap: 1 }}
    >
      <div>
        <Typography variant="h3" component="h2">
          Database Fields
        </Typography>
        {!readOnly && (
          <Typography variant="body2" sx={{ color: 'text.secondary' }}>
            {canHover
              ? 'Hover over a database field to edit the value.'
              : 'Tap the pencil of a database field to edit the value.'}
          </Typography>
        )}
        <FormControlLabel
          control={
            <Checkbox
              size="small"
              checked={areAllTicked}
              indeterminate={tickedCount > 0 && !areAllTicked}
              onChange={() => onTickAll(!areAllTicked)}
            />
          }
          disabled={readOnly}
          label={`Select all (${tickedCount} selected)`}
        />
      </div>
      <ReadOnlyTooltip readOnly={readOnly}>
        <LoadingButton
          size="small"
          variant="outlined"
          loading={isSaving}
          disabled={readOnly || tickedCount === 0 || isSaving}
          onClick={onSave}
        >
          Save and Update
        </LoadingButton>
      </ReadOnlyTooltip>
    </Stack>
  );
}

const FieldsSkeleton = () => (
  <Box aria-busy aria-label="Loading">
    <Stack direction="row" sx={{ justifyContent: 'space-between' }}>
      <div>
        <Skeleton animation={false} width={125} height={32} />
        <Skeleton animation={false} width={200} />
      </div>
      <Skeleton animation={false} width={120} height={32} />
    </Stack>
    <Divider sx={{ my: 1 }} />
    {Array.from({ length: 12 }, (_, row) => (
      <Stack key={row} direction="row" spacing={1} sx={{ py: 1 }}>
        <Skeleton animation={false} variant="rectangular" width={20} height={20} />
        <Skeleton animation={false} width={150} />
        <Skeleton animation={false} width={200} sx={{ ml: 'auto !important' }} />
      </Stack>
    ))}
  </Box>
);
