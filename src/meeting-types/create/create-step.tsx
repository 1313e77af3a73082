import { yupResolver } from '@hookform/resolvers/yup';
import { Button, Stack, Tooltip, Typography } from '@mui/material';
import { useEffect, useId, useRef, useState } from 'react';
import { useForm } from 'react-hook-form';
import { useNavigate } from 'react-router';
import { object } from 'yup';
import { appRoutes } from '../../core/app-routes.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { isTooLarge, OFFERED_FILES, TOO_LARGE, truncateFileName } from '../../ui/chosen-file.ts';
import { FieldLabel } from '../../ui/form/field-label.tsx';
import { FormProvider } from '../../ui/form/form-provider.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { useHeldText } from '../../ui/typed-text/held-text.ts';
import { useTrainingDataList } from '../content-library.ts';
import { useMeetingTypes } from '../meeting-types.ts';
import { uniqueTypeName } from '../type-name.ts';
import type { CreationMode } from './meeting-type-wizard.tsx';
import { useCreateDraft } from './new-types.ts';

interface Props {
  teamId: string;
  mode: CreationMode;
  onBack: () => void;
}

/** The wizard's second step: takes the new type's name, creates the type and opens its editor. */
export function CreateStep({ teamId, mode, onBack }: Props) {
  const navigate = useNavigate();
  const nameId = useId();
  const { showAlert } = useAlertContext();
  const { data: libraries = [] } = useTrainingDataList(teamId);
  const { data: types = [] } = useMeetingTypes(teamId, { includeArchived: true, includeDraft: true });
  const methods = useForm({
    resolver: yupResolver(object({ name: uniqueTypeName('Meeting Type Name', types) })),
    mode: 'onTouched',
    defaultValues: { name: '' },
  });
  const [file, setFile] = useState<File>();
  useHeldText(methods.formState.isDirty || file !== undefined);
  const { mutate, isPending } = useCreateDraft();
  const makeSignal = useSignalUntilLeft();

  const choose = (chosen: File) => {
    if (isTooLarge(chosen)) showAlert(TOO_LARGE, 'error');
    else setFile(chosen);
  };
  const create = ({ name }: { name: string }) => {
    if (mode === 'jobDescription' && !file) {
      return showAlert('Please upload a job description file.', 'error');
    }
    return mutate(
      {
        teamId,
        name,
        file,
        trainingDataId: mode === 'trainingData' ? libraries[0]?.$id : undefined,
        signal: makeSignal(),
      },
      { onSuccess: (id) => navigate(appRoutes.meetingType(teamId, id), { replace: true }) },
    );
  };
  return (
    <FormProvider methods={methods} onSubmit={create}>
      <Stack sx={{ gap: 3, maxWidth: 480, mx: 'auto', py: { md: 4 } }}>
        <Typography variant="h2" component="h1">
          Create a Meeting Type
        </Typography>
        <div>
          <FieldLabel htmlFor={nameId}>Meeting Type Name</FieldLabel>
          <RHFTextField id={nameId} name="name" autoFocus placeholder="Enter a meeting type name" />
        </div>
        {mode === 'jobDescription' && (
          <JobDescriptionField file={file} onChoose={choose} disabled={isPending} />
        )}
        <Stack sx={{ gap: 1 }}>
          <LoadingButton type="submit" variant="contained" loading={isPending} disabled={isPending}>
            Create Meeting Type
          </LoadingButton>
          <Button color="grey" disabled={isPending} onClick={onBack}>
            Back to Selection
          </Button>
        </Stack>
      </Stack>
    </FormProvider>
  );
}

/** Makes an abort signal that fires when the member leaves the page. */
function useSignalUntilLeft() {
  const waiting = useRef<AbortController>(undefined);
  useEffect(() => () => waiting.current?.abort(), []);
  return () => {
    waiting.current = new AbortController();
    return waiting.current.signal;
  };
}

const [START, END] = [50, 20];

interface FileFieldProps {
  file?: File;
  onChoose: (file: File) => void;
  disabled: boolean;
}

function JobDescriptionField({ file, onChoose, disabled }: FileFieldProps) {
  const picker = useRef<HTMLInputElement>(null);
  const shown = file ? truncateFileName(file.name, START, END) : 'Choose File';
  return (
    <div>
      <FieldLabel>Upload Job Description</FieldLabel>
      <Tooltip title={file && shown !== file.name ? file.name : ''}>
        <Button
          fullWidth
          variant="outlined"
          color="grey"
          disabled={disabled}
          startIcon={<AppIcon icon="mdi:upload" />}
          onClick={() => picker.current?.click()}
          sx={{
            py: 1,
            textTransform: 'none',
            fontWeight: 700,
            overflowWrap: 'anywhere',
          }}
        >
          {shown}
        </Button>
      </Tooltip>
      <input
        ref={picker}
        hidden
        type="file"
        aria-label="Upload Job Description"
        accept={OFFERED_FILES}
        onChange={({ target }) => {
          if (target.files?.[0]) onChoose(target.files[0]);
          // Lets the same file be chosen again, once it was changed.
          target.value = '';
        }}
      />
    </div>
  );
}
