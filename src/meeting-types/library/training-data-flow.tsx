import { yupResolver } from '@hookform/resolvers/yup';
import { useForm } from 'react-hook-form';
import { useNavigate, useParams } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { OpenedRecord } from '../../core/opened-record.tsx';
import { Page } from '../../core/page.tsx';
import { ReadOnlyTooltip, usePermissions } from '../../core/permissions.tsx';
import { SectionsForm } from '../../ui/form/sections-form.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { type TrainingData, useOpenedTrainingData, useSaveTrainingData } from '../content-library.ts';
import { DocumentTemplates } from './document-templates.tsx';
import { type LibraryValues, librarySchema, toLibraryValues } from './library-form.ts';
import { Questions } from './questions.tsx';

/** The page on which the team's content library is edited. */
export function TrainingDataFlow() {
  const { teamId = '', trainingDataId } = useParams();
  const query = useOpenedTrainingData(teamId, trainingDataId);
  return (
    <Page title="Content Library">
      <OpenedRecord query={query} subject="Training data">
        {(library) => <LibraryEditor key={library?.$id} teamId={teamId} library={library} />}
      </OpenedRecord>
    </Page>
  );
}

/** The editor's form; `library` is null while the team has none. */
function LibraryEditor({ teamId, library }: { teamId: string; library: TrainingData | null }) {
  const navigate = useNavigate();
  const canEdit = usePermissions().hasScope('meeting-types.edit_team');
  const methods = useForm({
    resolver: yupResolver(librarySchema),
    mode: 'onTouched',
    defaultValues: toLibraryValues(library),
  });
  const { mutate, isPending } = useSaveTrainingData(!library);

  const save = ({ questions, documentTemplates }: LibraryValues) =>
    mutate(
      { teamId, opened: library, questions: questions.map(({ value }) => value), documentTemplates },
      {
        onSuccess: () =>
          navigate(appRoutes.trainingDataComplete(teamId), { state: { fromTrainingDataFlow: true } }),
      },
    );
  return (
    <SectionsForm
      label="Content library"
      methods={methods}
      marksAll
      sections={[
        {
          value: 'questions',
          label: 'Interview Questions',
          help: {
            message:
              'Add up to 20 commonly used questions to your Content Library. These questions will automatically appear in your script when you create a new meeting type from your Content Library.',
            showReadMoreButton: false,
          },
          fields: ['questions'],
          content: <Questions />,
        },
        {
          value: 'follow-up-material',
          label: 'Email & Follow-Up Templates',
          help: {
            message:
              'Add up to three follow-up templates to your Content Library, such as candidate summaries or project updates. These templates help generate consistent, structured follow-ups across meeting types.',
            showReadMoreButton: false,
          },
          fields: ['documentTemplates'],
          content: <DocumentTemplates teamId={teamId} />,
        },
      ]}
      isSaving={isPending}
      onClose={() => navigate(appRoutes.settings.start(teamId))}
      closeQuestion="Are you sure you want to close the Content Library? All changes since the last time you submitted it will be lost."
      actions={(submit) => (
        <ReadOnlyTooltip readOnly={!canEdit}>
          <LoadingButton
            size="small"
            variant="contained"
            loading={isPending}
            disabled={isPending || !canEdit}
            onClick={() => submit(save)}
          >
            Submit
          </LoadingButton>
        </ReadOnlyTooltip>
      )}
    />
  );
}
