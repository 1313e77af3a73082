import { paths } from '../../src/core/api/paths.ts';
import { del, get, LONG_TEXT, may, member, patch, post, put } from '../server/routing.ts';
import { deleteDocument, keepDocument, readDocument, uploadAddress } from './documents.ts';
import { updatePerson, updateValues } from './person-changes.ts';
import { listFields, replaceFields } from './person-fields.ts';
import { listPersons } from './person-list.ts';
import { ofMember, readPerson } from './persons.ts';
import { SUGGESTED_FIELDS } from './suggested-fields.ts';

const teamPaths = paths.v1.teams;

export const peopleRoutes = [
  get(teamPaths.getPersons, member, listPersons),
  get(teamPaths.getPersonById, ofMember, readPerson),
  put(teamPaths.updatePersonMeta, ofMember, updatePerson, LONG_TEXT),
  patch(teamPaths.updatePersonField, ofMember, updateValues, LONG_TEXT),

  get(teamPaths.getUploadUrl, ofMember, uploadAddress),
  post(teamPaths.setFile, ofMember, keepDocument),
  get(teamPaths.getFileUrl, ofMember, readDocument),
  del(teamPaths.deleteFile, ofMember, deleteDocument),

  get(teamPaths.getFields, member, listFields),
  get(teamPaths.getPreConfiguredFields, member, () => SUGGESTED_FIELDS),
  post(teamPaths.setFields, may('*'), replaceFields, LONG_TEXT),
];
