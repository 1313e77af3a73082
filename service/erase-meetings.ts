import { DAYS_TO_RESTORE } from '../src/core/time-limits.ts';
import { forgetAttachments } from './meetings/attached-documents.ts';
import { deletions, isUnneeded } from './meetings/deletions.ts';
import { meetings } from './meetings/meetings.ts';
import { forgetFields } from './meetings/written-fields.ts';
import { changePerson, persons } from './people/persons.ts';
import { daysPassed } from './server/days-passed.ts';
import { ADDRESS_MS } from './server/files.ts';
import type { Service } from './server/routing.ts';
import { type Condition, field, kind, type Store } from './server/store.ts';
import { removeFromPages } from './sharable-pages/pages.ts';

// A new kind of record that is part of a meeting says `isOfMeeting`, and goes with it. Its files lie in a folder with the
// meeting's id.

/** Removes all that Noterra knows of a meeting but its files. What other systems have received is theirs. */
function eraseRecords(store: Store, meetingId: string): void {
  const meeting = store.get(meetings, meetingId);
  if (!meeting) return;
  const { teamId } = meeting;
  forgetAttachments(store, meeting);
  removeFromPages(store, meeting);
  forgetFields(store, meeting);
  const isToldOf = `${field('teamId')} = ? AND instr(${field('heard')}, ?) > 0`;
  const told = store.findPage(persons, [[isToldOf, teamId, meetingId]], { orderBy: 'id', limit: -1 });
  for (const { $id } of told) {
    changePerson(store, $id, ({ heard }) => ({ heard: heard.filter((one) => one.meetingId !== meetingId) }));
  }
  store.removeMeeting(meetingId);
}

/** Erased meetings, by their ids, to which a file may still be uploaded with an address that was given out before. */
const erasedMeetings = kind<object>('erased-meetings');

/** Longest time after which an upload can end that was begun with such an address. */
const LONGEST_UPLOAD_MS = ADDRESS_MS + 3_600_000;

/** Removes what has arrived for meetings after they were erased. */
async function removeLateFiles({ store, files }: Service): Promise<void> {
  const latest = new Date(Date.now() - LONGEST_UPLOAD_MS).toISOString();
  const isOver: Condition = [`${field('"$createdAt"')} < ?`, latest];
  for (const { $id } of store.findPage(erasedMeetings, [isOver], { orderBy: 'id', limit: -1 })) {
    await files.removeFoldersOf($id);
    store.remove(erasedMeetings, $id);
  }
}

/** Erases the meetings that were deleted long ago, with their files. */
async function eraseDue({ store, files }: Service): Promise<void> {
  const isDue = `${field('isErased')} OR ${field('day')} < ?`;
  const due = store.findPage(deletions, [[isDue, daysPassed(store) - DAYS_TO_RESTORE]], {
    orderBy: 'place',
    limit: -1,
  });
  for (const { $id, isErased } of due) {
    const meeting = store.get(meetings, $id);
    if (isErased || !meeting || isUnneeded(store, meeting)) {
      store.transaction(() => {
        eraseRecords(store, $id);
        store.save(erasedMeetings, $id, {});
        store.update(deletions, $id, { isErased: true });
      });
      await files.removeFoldersOf($id);
    }
    store.remove(deletions, $id);
  }
}

let isErasing = false;

/** Begins to erase what is due, unless that is still going on. What can't be done now is done later. */
export async function eraseMeetings(service: Service): Promise<void> {
  if (isErasing) return;
  isErasing = true;
  try {
    await eraseDue(service);
    await removeLateFiles(service);
  } finally {
    isErasing = false;
  }
}
