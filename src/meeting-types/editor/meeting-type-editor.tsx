import { yupResolver } from '@hookform/resolvers/yup';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { useNavigate } from 'react-router';
import { useAccountContext } from '../../core/account.tsx';
import { formatErrorCode } from '../../core/api/error-texts.ts';
import { appRoutes } from '../../core/app-routes.ts';
import { knowldgeHubUrls } from '../../core/help-center.ts';
import { PERMISSION_TOOLTIP, ReadOnlyTooltip, usePermissions } from '../../core/permissions.tsx';
import { type FormSection, SectionsForm } from '../../ui/form/sections-form.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import type { ChangedMeanwhile } from '../../ui/typed-text/changed-meanwhile.ts';
import { useEditMeetingType } from '../meeting-type-changes.ts';
import { type MeetingType, useMeetingTypes } from '../meeting-types.ts';
import { getMeetingTypeScope } from '../type-rules.ts';
import { useShownSection } from '../type-sections.ts';
import { Details } from './details.tsx';
import { DocumentTemplates } from './document-templates.tsx';
import { changesTo, meetingTypeSchema, toFormValues } from './meeting-type-form.ts';
import { NoteTemplate } from './note-template.tsx';
import { Scripts } from './scripts.tsx';

interface Props {
  teamId: string;
  meetingType: MeetingType;
}

export function MeetingTypeEditor({ teamId, meetingType }: Props) {
  const navigate = useNavigate();
  const rights = useTypeRights(meetingType);
  const { data: types = [] } = useMeetingTypes(teamId, { includeArchived: true, includeDraft: true });
  const otherTypes = types.filter(({ $id }) => $id !== meetingType.$id);
  const [opened] = useState(() => toFormValues(meetingType));
  const methods = useForm({
    resolver: yupResolver(meetingTypeSchema(otherTypes)),
    mode: 'onTouched',
    defaultValues: opened,
  });
  const { mutate, isPending, variables } = useEditMeetingType();

  const [, showSection] = useShownSection();
  const leave = () => navigate(appRoutes.settings.meetingTypes(teamId));
  const save = (values: typeof opened, status: MeetingType['status']) => {
    const change = (now: MeetingType, refusal?: ChangedMeanwhile) =>
      changesTo(opened, values, toFormValues(now), refusal);
    const showInList = () => {
      showSection(values.availableTeamWide ? 'team' : 'account');
      leave();
    };
    mutate({ teamId, meetingTypeId: meetingType.$id, status, change }, { onSuccess: showInList });
  };
  const buttons = [
    { status: 'draft', label: 'Save as Draft', refusal: rights.refusal || rights.whileDefault },
    {
      status: 'published',
      label: meetingType.status === 'published' ? 'Publish Changes' : 'Publish',
      refusal: rights.refusal,
    },
  ] as const;
  return (
    <SectionsForm
      methods={methods}
      label="Meeting type"
      sections={sectionsOf(teamId, rights.scopeIsFixed)}
      isSaving={isPending}
      onClose={leave}
      alwaysAsks
      closeQuestion="Are you sure you want to cancel? All changes will be lost if you don't save as draft or publish the changes when you cancel."
      actions={(submit) =>
        buttons.map(({ status, label, refusal }) => (
          <ReadOnlyTooltip key={status} readOnly={refusal !== ''} reason={refusal}>
            <LoadingButton
              size="small"
              {...(status === 'draft'
                ? { variant: 'outlined', color: 'grey' }
                : { variant: 'contained', color: 'primary' })}
              disabled={refusal !== '' || isPending}
              loading={variables?.status === status}
              onClick={() => submit((values) => save(values, status))}
            >
              {label}
            </LoadingButton>
          </ReadOnlyTooltip>
        ))
      }
    />
  );
}

/** Reasons why the member can't change the type in some ways; each is empty when nothing speaks against it. */
function useTypeRights({ createdBy, scope, default: isDefault }: MeetingType) {
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  const accountId = account?.$id ?? '';
  const mayShare = hasScope('meeting-types:team-wide.edit');
  const reasons = {
    account: mayShare ? '' : PERMISSION_TOOLTIP,
    team:
      createdBy === accountId
        ? ''
        : 'Only the member who made this meeting type can take it back from the team.',
  };
  const whileDefault = isDefault ? formatErrorCode('meeting_type_is_default') : '';
  return {
    /** Reason against any change. */
    refusal: hasScope(getMeetingTypeScope('edit', createdBy, accountId)) ? '' : PERMISSION_TOOLTIP,
    /** Reason against what would take the default from the team. */
    whileDefault,
    /** Reason why the type can't be shared with the team or made personal again. */
    scopeIsFixed: reasons[scope] || whileDefault,
  };
}

const sectionsOf = (teamId: string, scopeIsFixed: string): FormSection[] => [
  {
    value: 'details',
    label: 'Details',
    help: {
      tooltipTitle: 'Details',
      message:
        'Meeting types are predefined categories within Noterra that correspond to the different kinds of meetings users typically conduct, such as interviews or team discussions.',
      onNext: knowldgeHubUrls.meetingType,
    },
    fields: ['meetingTypeName'],
    content: <Details teamId={teamId} scopeIsFixed={scopeIsFixed} />,
  },
  {
    value: 'script',
    label: 'Script',
    help: {
      tooltipTitle: 'Script',
      message:
        'The script is available to help guide your conversation. Typically this area is where you would list topics, questions or reminders to be discussed or actioned during the call.',
      onNext: knowldgeHubUrls.script,
    },
    fields: ['pages'],
    counted: 'pages',
    content: <Scripts teamId={teamId} />,
  },
  {
    value: 'notes',
    label: 'Notes',
    help: {
      tooltipTitle: 'Notes',
      message:
        'Database Notes are an aspect of meeting types where the user can write out prompts that will generate notes based on the transcript. These are the notes that go to your ATS system so that you can more effective search candidates in the future.',
      onNext: knowldgeHubUrls.notesInfo,
    },
    fields: ['noteTemplate'],
    counted: 'noteTemplate.categories',
    content: <NoteTemplate />,
  },
  {
    value: 'follow-up-material',
    label: 'Follow up Material',
    help: {
      tooltipTitle: 'Follow up Material',
      message:
        'Follow-up material is an aspect of Meeting Types and are generated after the call based on a prompt. The follow-up material that is generated is usually something you want written out using AI. "e.g. candidate submittal, thank you email, job ad"',
      onNext: knowldgeHubUrls.docGenInfo,
    },
    fields: ['documentTemplates'],
    counted: 'documentTemplates',
    content: <DocumentTemplates teamId={teamId} />,
  },
];
