/*
 * Gives tests a function that signs a member in anew for each request and returns status, headers
 * and, from a JSON answer, data and code.
 */
import type { Hono } from 'hono';
import type { Member } from '../service/teams/make-team.ts';

/** Sends requests to the service as one of its members, without a socket. */
export function callerOf(app: Hono) {
  return async (member: Member, method: string, path: string, body?: object) => {
    const { access } = await member.signIn();
    // A form gets no content type here, since the request has to add its own with the boundary.
    const isForm = body instanceof FormData;
    const answer = await app.request(path, {
      method,
      headers: { 'x-access-token': access, ...(!isForm && { 'content-type': 'application/json' }) },
      body: isForm ? body : body && JSON.stringify(body),
    });
    const isJson = answer.headers.get('content-type')?.includes('json');
    const content = isJson ? await answer.json() : undefined;
    return { status: answer.status, headers: answer.headers, data: content?.data, code: content?.code };
  };
}
