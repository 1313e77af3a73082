import { paths } from '../../src/core/api/paths.ts';
import { meetingOf } from '../meetings/meeting-access.ts';
import { pushNotes } from '../meetings/notes-push.ts';
import { del, member, patch, post, type Route } from '../server/routing.ts';
import { createCategory, deleteCategory, updateCategory } from './note-categories.ts';
import { changeDetailLevel, mailNotes, rewriteNotes, updateNote } from './notes.ts';

const { functions, noteCategories, notes } = paths.v1.teams.meetings;

/** What each member may do with the notes follows from the meeting, and stands in the answers. */
export const noteRoutes: Route[] = [
  post(notes.updateNote, member, updateNote),
  post(notes.emailNote, member, mailNotes),
  post(functions.changeNoteDetailLevel, member, changeDetailLevel),
  post(functions.pushDealNotes, member, (call) => pushNotes(call.store, meetingOf(call, 'edit').$id)),

  post(noteCategories.createNoteCategory, member, createCategory),
  patch(noteCategories.updateNoteCategory, member, updateCategory),
  del(noteCategories.deleteNoteCategory, member, deleteCategory),
  post(noteCategories.regenerateExistingNoteCategories, member, rewriteNotes),
];
