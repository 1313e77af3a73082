import { Tooltip } from '@mui/material';
import type { Meeting } from '../meetings/meeting.ts';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';

interface Mark {
  icon: IconName;
  color?: string;
  tooltip: string;
}

/** Icons of the tags that show in the list. */
const MARKS = new Map<string, Mark>([
  ['autoJoin', { icon: 'fluent:bot-24-regular', tooltip: 'This call will automatically be started' }],
  [
    'google_calendar',
    { icon: 'logos:google-calendar', tooltip: 'This meeting was scheduled on Google Calendar' },
  ],
  [
    'microsoft_outlook',
    {
      icon: 'mdi:microsoft-outlook',
      color: '#0F6CBD',
      tooltip: 'This meeting was scheduled on Microsoft Outlook',
    },
  ],
  [
    'inbound_phone',
    {
      icon: 'fluent:call-inbound-24-regular',
      tooltip: 'This meeting contains a phone call that was inbound',
    },
  ],
  [
    'outbound_phone',
    {
      icon: 'fluent:call-outbound-24-regular',
      tooltip: 'This meeting contains a phone call that was outbound',
    },
  ],
]);

const JOINED: Mark = {
  icon: 'fluent:bot-24-regular',
  tooltip: 'This call was automatically created and finished',
};
const PRIVATE: Mark = { icon: 'material-symbols:lock-outline', tooltip: 'This meeting is set to private' };

const SAMPLE: Mark = { icon: 'mdi:flask-outline', tooltip: 'The talk in this meeting is a sample' };

type Marked = Pick<Meeting, 'tags' | 'status' | 'private' | 'hasSampleTalk'>;

function marksOf({ tags, status, private: isPrivate, hasSampleTalk }: Marked): Mark[] {
  const marks = tags.map((tag) => (tag === 'autoJoin' && status === 'completed' ? JOINED : MARKS.get(tag)));
  return [...marks, isPrivate && PRIVATE, hasSampleTalk && SAMPLE].filter((mark) => typeof mark === 'object');
}

/** Small icons for where a meeting came from and whether it is private. */
export function MeetingTags(props: Marked) {
  return marksOf(props).map(({ icon, color, tooltip }) => (
    <Tooltip key={tooltip} title={tooltip}>
      <span style={{ display: 'inline-flex', marginRight: 4, color }}>
        <AppIcon icon={icon} fontSize="small" aria-label={tooltip} />
      </span>
    </Tooltip>
  ));
}

/** Logos of the calendars in which a meeting was planned. */
export function CalendarLogos({ tags }: Pick<Meeting, 'tags'>) {
  return tags
    .filter((tag) => tag === 'google_calendar' || tag === 'microsoft_outlook')
    .map((tag) => {
      const { icon, color, tooltip } = MARKS.get(tag)!;
      return <AppIcon key={tag} icon={icon} fontSize="small" aria-label={tooltip} color={color} />;
    });
}
