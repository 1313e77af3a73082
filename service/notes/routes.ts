/*
 * Joins each address for notes and note categories with the check that a member must pass, the
 * function that answers and, where long texts are sent, options for the request.
 */
import { paths } from '../../src/core/api/paths.ts';
import { mayDelete, mayEdit } from '../meetings/meeting-access.ts';
import { pushNotes } from '../meetings/notes-push.ts';
import { del, LONG_TEXT, patch, post } from '../server/routing.ts';
import { createCategory, deleteCategory, updateCategory } from './note-categories.ts';
import { changeDetailLevel, followPrompt, mailNotes, updateNote } from './notes.ts';

const { functions, noteCategories, notes } = paths.v1.teams.meetings;

/**
 * Deleting a category asks for mayDelete, all else for mayEdit. Rewriting by prompt stores
 * nothing: followPrompt answers with the texts, which a later request has to bring back.
 */
export const noteRoutes = [
  // Larger than usual, since the request also brings the texts that it may replace.
  post(notes.updateNote, mayEdit, updateNote, { megabytes: 4 }),
  post(notes.emailNote, mayEdit, mailNotes),
  post(functions.changeNoteDetailLevel, mayEdit, changeDetailLevel),
  post(functions.pushDealNotes, mayEdit, ({ store, meeting }) => pushNotes(store, meeting.$id)),

  post(noteCategories.createNoteCategory, mayEdit, createCategory, LONG_TEXT),
  patch(noteCategories.updateNoteCategory, mayEdit, updateCategory, LONG_TEXT),
  del(noteCategories.deleteNoteCategory, mayDelete, deleteCategory),
  post(noteCategories.regenerateExistingNoteCategories, mayEdit, followPrompt, LONG_TEXT),
];
