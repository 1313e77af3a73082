import { Autocomplete, Stack, TextField, Tooltip, Typography } from '@mui/material';
import { type ComponentProps, useId, useState } from 'react';
import { useController } from 'react-hook-form';
import { useActivityTypes } from '../../integrations/activity-types.ts';
import { FieldLabel, HelpSign } from '../../ui/form/field-label.tsx';
import { RHFCheckbox } from '../../ui/form/rhf-checkbox.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';

interface Props {
  teamId: string;
  /** Why the type can't be shared with the team or made personal again; empty when it can. */
  scopeIsFixed: string;
}

/** The editor's section for the type's name and the destination of its meetings' results. */
export function Details({ teamId, scopeIsFixed }: Props) {
  const nameId = useId();
  const { data: activityTypes = [] } = useActivityTypes(teamId);
  return (
    <Stack sx={{ gap: 3, width: { xs: '100%', md: '50%' }, mx: 'auto' }}>
      <div>
        <FieldLabel
          htmlFor={nameId}
          required
          help={{
            message:
              'The meeting type title is the name that you can give to your meeting type so you can identify the correct meeting type later.',
          }}
        >
          Meeting Type Name
        </FieldLabel>
        <RHFTextField id={nameId} name="meetingTypeName" placeholder="Enter a name for your meeting type" />
      </div>
      <FreeText
        name="activityType"
        label="Activity Type"
        help={{
          message:
            'Activity Type is the type of activity that the selected meeting type will upload to your ATS system as.',
        }}
        options={activityTypes}
        placeholder="Select or enter an activity type"
      />
      <FreeText
        name="noteDestination"
        label="Note Destination"
        help={{
          message:
            'Note Destinations refer to the specific platforms such as ATS or CRM systems where the application automatically sends and synchronizes the notes generated during interviews or meetings.',
        }}
        options={[]}
        placeholder="Select or enter a note destination"
      />
      <Stack direction="row" sx={{ alignItems: 'center' }}>
        <RHFCheckbox name="autoLinkContact" label="Automatically Link Contact" sx={{ ml: -1, mr: 1 }} />
        <HelpSign message="Selecting this option ensures that contacts are automatically linked when new meetings are created with this meeting type." />
      </Stack>
      <Tooltip title={scopeIsFixed} describeChild placement="top-start">
        <div>
          <RHFCheckbox
            name="availableTeamWide"
            disabled={scopeIsFixed !== ''}
            sx={{ ml: -1, alignItems: 'flex-start' }}
            label={
              <>
                Make Meeting Type Available to Team
                <Typography variant="body2" color="textSecondary">
                  By default, this Meeting Type is only available to you. Check this box to share it with your
                  team.
                </Typography>
              </>
            }
          />
        </div>
      </Tooltip>
    </Stack>
  );
}

interface FreeTextProps {
  name: string;
  label: string;
  help: ComponentProps<typeof HelpSign>;
  options: string[];
  placeholder: string;
}

/** A text field with suggestions. Typed text counts without Enter. */
function FreeText({ name, label, help, options, placeholder }: FreeTextProps) {
  const id = useId();
  const { field } = useController({ name });
  const [chosenBefore] = useState<string | null>(field.value || null);
  return (
    <div>
      <FieldLabel htmlFor={id} help={help}>
        {label}
      </FieldLabel>
      <Autocomplete
        id={id}
        freeSolo
        forcePopupIcon={options.length > 0}
        options={options}
        defaultValue={chosenBefore}
        inputValue={field.value ?? ''}
        onInputChange={(_, text, reason) => {
          if (reason === 'clear') field.onChange(null);
          else if (reason !== 'reset') field.onChange(text);
        }}
        renderInput={(input) => (
          <TextField
            {...input}
            placeholder={placeholder}
            // The line below the name's field, which has rules.
            helperText=" "
            onBlur={field.onBlur}
            inputRef={field.ref}
          />
        )}
      />
    </div>
  );
}
