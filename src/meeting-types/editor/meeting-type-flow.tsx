import { useParams } from 'react-router';
import { OpenedRecord } from '../../core/opened-record.tsx';
import { Page } from '../../core/page.tsx';
import { useOpenedMeetingType } from '../meeting-types.ts';
import { MeetingTypeEditor } from './meeting-type-editor.tsx';

/** The page on which one meeting type is edited. */
export function MeetingTypeFlow() {
  const { teamId = '', meetingTypeId = '' } = useParams();
  const query = useOpenedMeetingType(teamId, meetingTypeId);
  return (
    <Page title={query.data?.name ?? 'Meeting Type'}>
      <OpenedRecord query={query} subject="Meeting type">
        {(type) => <MeetingTypeEditor key={type.$id} teamId={teamId} meetingType={type} />}
      </OpenedRecord>
    </Page>
  );
}
