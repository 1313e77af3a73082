import { MOST_PAGES, TOO_LARGE } from '../../ui/chosen-file.ts';
import { MODEL_HELPS } from '../model-helps.ts';
import { ServiceError } from './errors.ts';

const ERROR_TEXTS = new Map([
  ['unauthorized', 'You have been signed out. Please sign in again.'],
  ['internal_server_error', 'An error has occurred, please try again later.'],
  [
    'meeting_invalid_state_privacy',
    'The meeting privacy could not be changed. Please refresh the page and try again.',
  ],
  ['team_not_found', 'The team could not be found.'],
  ['meeting_type_not_found', 'This meeting type was deleted meanwhile.'],
  ['meeting_not_found', 'The meeting could not be found.'],
  ['meeting_not_live', 'This meeting has ended meanwhile.'],
  ['others_talking', 'A colleague may be talking in this meeting by now, so nothing was changed.'],
  ['person_field_exists', 'This field has been added already.'],
  ['person_field_not_found', 'This field is not there any more. Somebody may have removed or hidden it.'],
  ['validation_error', 'Invalid Request'],
  ['text_too_long', 'One of the texts is too long. Please shorten it.'],
  [
    'cluen_tolvAuthorize_error_3',
    'Cluen account is not permitted to use this feature. Contact Cluen for more info.',
  ],
  ['cluen_tolvAuthorize_error_4', 'Cluen account is not active in Encore Max. Contact Cluen for more info.'],
  [
    'cluen_tolvAuthorize_error_5',
    'Cluen account has not requested activation in the last 15 minutes. Please request activation in Cluen before connecting in Noterra.',
  ],
  ['pcRecruiter_createAccessToken_LOGFAILURE', 'Logon has failed due to invalid username and/or password.'],
  ['pcRecruiter_createAccessToken_LOGBAD2FA', 'Logon has failed due to a bad 2fa code'],
  [
    'validateMeetingType_duplicate_name',
    'A meeting type with this name already exists. Please choose a different name.',
  ],
  [
    'meeting_type_is_default',
    "The team's default meeting type has to stay published for all. Please make another one the default first.",
  ],
  ['meeting_type_not_for_all', 'Only a published meeting type of the whole team can be the default.'],
  ['team_is_full', 'Your team has no room for more of these. Please remove some first.'],
  ['member_already_exists', 'Invite not sent. Looks like this person is already on your team!'],
  ['person_not_found', 'This person was deleted meanwhile.'],
  [
    'too_many_contacts',
    'This list takes five entries, and with those that colleagues have added it has more. Please delete some.',
  ],
  ['last_owner', 'A team always has an owner. Please make somebody else one first.'],
  ['member_not_found', 'This person is no longer on the team.'],
  ['role_not_found', 'This role no longer exists. Please choose another one.'],
  [
    'forbidden',
    "You don't have permission to perform this action. Please check with your team admin or contact Noterra support.",
  ],
  ['not_found', 'This is no longer there. Somebody may have deleted it meanwhile.'],
  ['entry_changed', 'Somebody has changed or deleted this entry meanwhile. Please look at the list again.'],
  ['preference_locked', 'Your team has set this for everybody, so it can’t be changed here any more.'],
  [
    'recording_discarded',
    'The rest of this recording can’t be added: the meeting’s owner has recordings discarded after processing.',
  ],
  [
    'recording_unreadable',
    "This file can't be read as a recording. MP3, M4A, WAV, OGG, FLAC, MP4, MOV, MKV and WebM files work.",
  ],
  ['recording_empty', 'This file is empty. Please choose another one.'],
  [
    'BlobAlreadyExists',
    'A recording was already uploaded to this meeting. Please start another meeting for this one.',
  ],
  [
    'prompt_not_followed',
    `Noterra makes one change at a time, as in “Replace Dan with Daniel”, “Remove the part about his daughter”, “As bullets” or “Max 5 sentences”, and can’t make this one by itself. ${MODEL_HELPS}`,
  ],
  [
    'prompt_changed_nothing',
    'This would change nothing. Please check the words that you name. Shortening keeps amounts, times and names: “Max 3 bullets” leaves out more.',
  ],
  ['model_away', 'The language model doesn’t answer right now. Please try again later.'],
  ['model_failed', 'The language model has failed at this. Please try again later.'],
  [
    'model_not_set_up',
    'The language model can’t be used as it is set up. Whoever runs Noterra finds under “Models” in its README how that is done.',
  ],
  ['model_refused', 'The language model could not do this. Please word it differently.'],
  ['answer_cut_off', 'The answer became too long and broke off. Please ask for something shorter.'],
  ['document_not_uploaded', 'This file is empty or did not arrive. Please choose it again.'],
  ['document_not_found', 'This document was deleted meanwhile.'],
  [
    'document_changed',
    'Somebody has changed a text meanwhile, which stays as it is. Regenerate again to replace it.',
  ],
  ['attachment_not_found', 'This attachment was deleted meanwhile.'],
  ['too_many_attachments', 'This meeting has five attachments by now, and can’t take another.'],
  ['note_not_found', 'This note was deleted meanwhile.'],
  ['notes_empty', 'There are no notes to email yet.'],
  ['no_document_templates', "This meeting's type has no templates from which documents could be written."],
  ['document_name_taken', 'This meeting already has a document of this name. Please choose another one.'],
  ['meeting_private', 'This meeting is private, so nothing of it is sent to the ATS.'],
  ['meeting_of_owner', 'This meeting is private, so only its owner can open it.'],
  ['event_private', 'This meeting is private by now. Only its host can see it, and nothing of it is sent.'],
  ['delivery_failed', 'Sent again, but the address has not accepted it. Its answer stands in the log.'],
  ['contact_not_found', 'The linked record is no longer in the ATS. Please link the meeting to another one.'],
  [
    'team_part_disconnected',
    'Your team has disconnected this system. You can connect your account once the team is connected again.',
  ],
  [
    'tracking_system_disconnected',
    'Your ATS is disconnected. Please connect it again in the team’s settings.',
  ],
  ['field_value_invalid', "One of the values doesn't fit its field, so none was saved. Please correct it."],
  [
    'record_fields_changed',
    'A colleague has changed one of these fields meanwhile. Please look at its new value, then save again.',
  ],
  ['overtaken', 'Colleagues are changing the same right now. Please try again.'],
  ['same_changed', 'A colleague has changed the same thing meanwhile. Save again to replace it with yours.'],
  ['linked_record_changed', 'This meeting was linked to another record meanwhile, so nothing was saved.'],
  ['greeting_not_uploaded', 'Failed to upload file'],
  ['greeting_not_saved', 'Failed to save voicemail greeting'],
  ['takes_too_long', 'This takes too long. Please try it with a shorter text or a simpler file.'],
  ['file_too_large', TOO_LARGE],
  [
    'file_is_picture',
    "Noterra can't read pictures on this computer. Please choose a PDF that holds text, or a DOCX or TXT file.",
  ],
  [
    'file_is_scan',
    'This PDF holds pictures alone, as scans do. Please choose one whose text can be marked, or a text file.',
  ],
  ['file_too_long', `This document is too long. Please choose one of at most ${MOST_PAGES} pages.`],
  [
    'file_moved',
    'This file can’t be read any more: it was changed, moved or deleted after you had chosen it. Please choose it again.',
  ],
  ['file_unreadable', "This file can't be read. Please choose a PDF that holds text, or a DOCX or TXT file."],
  [
    'file_is_no_job',
    'Noterra can’t find tasks and requirements in this file. Please choose a job description that lists them.',
  ],
  [
    'no_job_in_file',
    `Noterra can’t find tasks and requirements in this file. Please choose a job description that lists them under headings such as “Tasks” and “Requirements”. ${MODEL_HELPS}`,
  ],
  [
    'prompt_forbids',
    `Please say only what is to be in the text: by itself, Noterra can’t heed what a prompt forbids, as in “no names” or “without the salary”. ${MODEL_HELPS}`,
  ],
  [
    'content_library_exists',
    'A colleague has made the team’s Content Library meanwhile. Copy what you typed, then open it again to add to it.',
  ],
  ['wrong_old_password', 'The old password is wrong. Please try again.'],
  [
    'password_not_set',
    'You have no password yet. Set one with “Complete Onboarding” in the menu at your name.',
  ],
  ['session_not_found', 'This device was signed out already.'],
  ['invalid_or_expired_otp', 'Invalid or expired code. Request a new code.'],
  ['submittal_not_found', 'This submittal was deleted meanwhile.'],
  ['submittal_item_not_found', 'One of the items was deleted or made private meanwhile.'],
  ['snippet_not_found', 'This snippet was deleted meanwhile.'],
  ['phone_number_not_found', 'This number can’t be used any more.'],
  ['member_suspended', 'This member is suspended, so a number would reach nobody.'],
  ['region_missing', 'Please select a region.'],
  ['bundle_not_found', 'This bundle is no longer there.'],
  ['bundle_submitted', 'This bundle has been submitted already.'],
  ['package_not_found', 'This package is no longer the team’s.'],
  ['package_inactive', 'This package is not active, so it can’t be assigned.'],
  ['no_license_available', 'No licenses available for this package'],
  ['credentials_not_encodable', 'This user name or password holds characters that Act can’t take.'],
  ['redirect_uri_not_allowed', 'This application may not receive an answer at the address that it gave.'],
  ['no_connection', "Noterra can't be reached. Please check your connection and try again."],
  ['content_too_large', 'This is too large to be sent.'],
  ['too_many_requests', 'Too many requests. Please try again later.'],
  ['recording_lost', "This recording is gone: its file can't be found any more."],
  ['recording_not_found', 'This meeting has no recording.'],
  [
    'recording_not_uploaded',
    'The recording of this meeting has not arrived: the page was closed while it was being uploaded.',
  ],
  ['invalid_meeting_platform', 'Meeting platform not supported'],
  ['bot_not_recording', 'The bot is not recording right now, so it can’t be paused or resumed.'],
  ['data_exceeds_max_size', 'The recording was too long.'],
  ['document_due', 'This document is just being written anew. You can publish it in a moment.'],
  ['documents_not_accepted', 'The connected ATS takes no documents from Noterra.'],
  [
    'document_not_predefined',
    'This document was not written from a template of the meeting’s type, so it can’t be written again.',
  ],
  ['document_too_large', TOO_LARGE],
  ['document_in_use', 'This document was added already.'],
  ['training_data_not_found', 'The Content Library is no longer there.'],
  ['preference_not_found', 'This setting is no longer there.'],
  ['greeting_not_found', 'There is no greeting. Please record or upload it again.'],
  ['call_not_found', 'This call is over.'],
  ['call_over', 'This call is over.'],
  ['bundle_already_exists', 'A bundle with this configuration already exists.'],
  ['integration_unknown', 'There is no such integration.'],
  ['invalid_or_expired_code', 'This connection was not completed in time. Please connect again.'],
  ['client_not_found', 'Noterra doesn’t know this application.'],
  ['share_link_refused', 'This link is not valid, or its time is over.'],
  ['visit_over', 'This page is no longer open. Please open it again from Noterra.'],
  ['inquiry_not_found', 'This form is no longer open. Please open it again from Noterra.'],
  ['request_given_up', 'This took too long, so nothing was saved. Please try again.'],
  [
    'work_lost',
    'The connection to Noterra broke off meanwhile. Please look whether it is done, or try again.',
  ],
  ['unknown_host', 'Noterra can’t be used at this address.'],
  ['unknown_origin', 'Only pages of Noterra can do this.'],
] as const);

/** Code of a failure that has words for people; the service refuses with no other. */
export type ErrorCode = typeof ERROR_TEXTS extends Map<infer Code, string> ? Code : never;

/** Warning after a text was saved in which a colleague has changed the same words. */
export const BOTH_VERSIONS_STAND =
  'A colleague has changed the same words meanwhile. Both versions are there now: please delete the wrong one.';

/** Text for people about the failure with this code; `otherwise` is used for those of another version's service. */
export const formatErrorCode = (code: ErrorCode, otherwise?: string): string =>
  ERROR_TEXTS.get(code) ?? otherwise ?? `Something went wrong. Please try again. (${code})`;

/** Text for people about a failure; `otherwise` is used for unknown ones. */
export const formatErrorMessage = (error: unknown, otherwise?: string): string =>
  (error instanceof ServiceError && error.advice) ||
  formatErrorCode((error instanceof Error ? error.message : 'unknown_error') as ErrorCode, otherwise);
