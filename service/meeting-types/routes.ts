import { paths } from '../../src/core/api/paths.ts';
import {
  type Asks,
  type Context,
  del,
  get,
  LONG_TEXT,
  may,
  member,
  patch,
  post,
  put,
  WITH_DOCUMENT,
} from '../server/routing.ts';
import { createLibrary, listLibraries, readLibrary, updateLibrary } from './content-library.ts';
import {
  createFromJob,
  createFromLibrary,
  generateScript,
  generateTemplate,
  templateFromFile,
} from './generate.ts';
import { isOffered, typesFor } from './meeting-types.ts';
import { mayDeleteType, mayEditType, mayViewType } from './type-access.ts';
import {
  archiveTypes,
  cloneType,
  createType,
  deleteType,
  deleteTypes,
  reorder,
  setDefault,
  updateType,
} from './type-changes.ts';

const teamPaths = paths.v1.teams.meetingTypes;
const { functions } = teamPaths;
const typePaths = paths.v2.teams.meetingTypes;
const libraryPaths = paths.v1.teams.trainingData;

function listTypes({
  store,
  caller,
  params,
  query,
}: Context<typeof teamPaths.getMeetingTypes> & Asks<'includeDisabled' | 'includeDraft'>) {
  const isWanted = (name: 'includeDisabled' | 'includeDraft') => query.get(name) === 'true';
  const found = typesFor(store, caller, params.teamId).filter(
    ({ disabled, status }) =>
      (isWanted('includeDisabled') || !disabled) && (isWanted('includeDraft') || status !== 'draft'),
  );
  return { meetingTypes: found };
}

/** Meeting type that fits a meeting's name: of "Interview" and "Technical Interview" the one that tells more. */
function detectType({
  store,
  caller,
  params,
  query,
}: Context<typeof teamPaths.getSuggestedMeetingType> & Asks<'meetingName'>) {
  const name = query.get('meetingName')?.toLowerCase() ?? '';
  const [best] = typesFor(store, caller, params.teamId)
    .filter((type) => isOffered(type) && name.includes(type.name.toLowerCase()))
    .sort((a, b) => b.name.length - a.name.length);
  return { meetingType: best };
}

const mayShape = may('meeting-types.edit', 'meeting-types.edit_team');

export const meetingTypeRoutes = [
  get(teamPaths.getMeetingTypes, member, listTypes),
  get(teamPaths.getSuggestedMeetingType, member, detectType),
  get(typePaths.getMeetingType, mayViewType, ({ type }) => ({ meetingType: type })),
  post(typePaths.createMeetingType, may('meeting-types.edit'), createType, LONG_TEXT),
  patch(typePaths.updateMeetingType, mayEditType, updateType, LONG_TEXT),
  post(typePaths.cloneMeetingType, mayViewType, cloneType),
  del(typePaths.deleteMeetingType, mayDeleteType, deleteType),
  post(teamPaths.bulkArchiveMeetngTypes, member, archiveTypes, LONG_TEXT),
  post(teamPaths.bulkDeleteMeetngTypes, member, deleteTypes, LONG_TEXT),
  patch(teamPaths.reorderMeetngTypes, may('meeting-types.edit_team'), reorder, LONG_TEXT),
  put(paths.v1.teams.functions.setDefaultMeetingType, may('meeting-types.edit_team'), setDefault),

  post(teamPaths.generateScript, mayShape, generateScript),
  post(typePaths.generateDocumentTemplate, mayShape, generateTemplate),
  post(functions.generateMeetingTypeFromTrainingData, may('meeting-types.edit'), createFromLibrary),
  post(
    functions.generateMeetingTypeFromJobDescription,
    may('meeting-types.edit'),
    createFromJob,
    WITH_DOCUMENT,
  ),
  post(functions.generateDocumentTemplateFromPDF, mayShape, templateFromFile, WITH_DOCUMENT),

  get(libraryPaths.getTrainingDataList, mayShape, listLibraries),
  get(libraryPaths.getTrainingData, mayShape, readLibrary),
  post(libraryPaths.createTrainingData, may('meeting-types.edit_team'), createLibrary, LONG_TEXT),
  put(libraryPaths.updateTrainingData, may('meeting-types.edit_team'), updateLibrary, LONG_TEXT),
];
