import { Divider, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { WithoutModel } from '../../core/without-model.tsx';
import type { PersonField } from '../field-types.ts';
import { NoRecords } from '../no-records.tsx';
import type { Person } from '../persons.ts';
import { FieldRow } from './field-row.tsx';
import { FieldsDialog } from './fields-dialog.tsx';

interface Props {
  teamId: string;
  person: Person;
}

/** The tab with a person's values of the team's own fields. */
export function DetailsTab({ teamId, person }: Props) {
  const [edited, setEdited] = useState<PersonField>();
  const { $id: personId, fields = [] } = person;
  return (
    <section>
      <Typography variant="h4" component="h2">
        Details
      </Typography>
      <Divider sx={{ my: 2 }} />
      {fields.length === 0 ? (
        <NoRecords />
      ) : (
        <WithoutModel>{`Meetings fill those fields that a note names, as in “${fields[0]!.label}: …”.`}</WithoutModel>
      )}
      <Stack component="dl" sx={{ gap: { xs: 2, sm: 0.5 } }}>
        {fields.map((field) => (
          <FieldRow
            key={field.key}
            teamId={teamId}
            personId={personId}
            field={field}
            onEdit={() => setEdited(field)}
          />
        ))}
      </Stack>
      {edited && (
        <FieldsDialog
          key={edited.key}
          teamId={teamId}
          personId={personId}
          field={edited}
          onClose={() => setEdited(undefined)}
        />
      )}
    </section>
  );
}
