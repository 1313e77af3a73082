import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';

interface GenerateRequest {
  teamId: string;
  prompt: string;
}

/** Generates a script page, as HTML. */
export async function generateScript({ teamId, prompt }: GenerateRequest) {
  const path = endpoints.v1.teams.meetingTypes.generateScript(teamId);
  return (await instance.post(path, { prompt })).data.data.script;
}

/** Generates a follow-up template, as HTML. */
export async function generateDocumentTemplate({ teamId, prompt }: GenerateRequest) {
  const path = endpoints.v2.teams.meetingTypes.generateDocumentTemplate(teamId);
  return (await instance.post(path, { prompt })).data.data.template;
}
