/*
 * Renders the outbox page and lets its reader play the outside world: ring a member, leave a
 * message, type a code, lock Noterra out. outboxPage reads the store and the exchange afresh at
 * each call and keeps nothing itself. The forms carry record ids, which the routes look up again,
 * and a refused form comes back as the problem text. The recording script asks for the microphone
 * before it posts an empty form, so a refusal begins no message. The next press stops the
 * recorder, and its data is posted as the sound.
 */
import { html, raw } from 'hono/html';
import { findPart } from '../../src/integrations/integration-catalog.ts';
import { connections, isConnected } from '../integrations/team-integrations.ts';
import { mails } from '../server/mail.ts';
import { ownPage, refreshing, time } from '../server/own-pages.ts';
import { accounts, teams } from '../server/records.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { noterraNumbers } from '../telephony/caller-ids.ts';
import { exchangeOf, type OngoingCall } from '../telephony/exchange.ts';
import { verificationCalls } from '../telephony/verification-calls.ts';

/** Greeting of a member who doesn't answer, and what a caller needs to leave a message. */
const voicemailOf = (callId: string) => html`
  <p>Nobody answers. The caller hears:</p>
  <audio src="/outbox/greeting/${callId}" controls autoplay></audio>
  <p><button type="button" data-message="${callId}">Leave a message</button></p>`;

/** Script that records a caller's message. Its button says what the next press does. */
const SPEAKING = `
  let recorder;
  const send = (call, sound) => {
    const body = new FormData();
    if (sound) body.append('sound', sound);
    return fetch('/outbox/message/' + call, { method: 'POST', body });
  };
  for (const [event, isBusy] of [['play', true], ['pause', false], ['ended', false]]) {
    document.addEventListener(event, ({ target }) => target.toggleAttribute('data-busy', isBusy), true);
  }
  document.addEventListener('click', async ({ target }) => {
    const call = target.dataset.message;
    if (!call) return;
    if (recorder) return recorder.stop();
    document.querySelectorAll('audio').forEach((audio) => audio.pause());
    target.setAttribute('data-busy', '');
    target.disabled = true;
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      await send(call);
      const mimeType = ['audio/webm', 'audio/mp4'].find((type) => MediaRecorder.isTypeSupported(type));
      recorder = new MediaRecorder(stream, { mimeType, audioBitsPerSecond: 32000 });
      recorder.ondataavailable = async ({ data }) => {
        recorder = undefined;
        stream.getTracks().forEach((track) => track.stop());
        const answer = await send(call, data).catch(() => undefined);
        target.textContent = 'Leave a message';
        target.removeAttribute('data-busy');
        if (!answer) alert("The message hasn't arrived: Noterra can't be reached.");
        else if (!answer.ok) alert((await answer.json()).message);
      };
      recorder.start();
      setTimeout(() => recorder?.stop(), 180000);
      // A recorder that is stopped at once has recorded nothing.
      await new Promise((resolve) => setTimeout(resolve, 500));
      target.textContent = 'Send the message and hang up';
    } catch (error) {
      target.removeAttribute('data-busy');
      alert("The microphone can't be used: " + error.message);
    }
    target.disabled = false;
  });
`;

/**
 * Shows one ongoing call. The record's $id ties the controls to it: the greeting's address, the
 * message button and the hang-up form carry it, and the routes find the call by it.
 */
function callOf({ record, answeredAt, consentText, isAtVoicemail }: OngoingCall) {
  const { fromNumber, toNumber, $id, callTimestamp } = record;
  // Voicemail is tested first, since a call there can lack an answeredAt and would otherwise count
  // as ringing. With isAtVoicemail false and answeredAt undefined, the state is Ringing.
  const state = isAtVoicemail ? 'Voicemail' : answeredAt === undefined ? 'Ringing' : 'Answered';
  return html`<article>
    <h3>${fromNumber} calls ${toNumber}</h3>
    <small>${state}, ${time(callTimestamp)}</small>
    ${isAtVoicemail ? voicemailOf($id) : ''}
    ${consentText ? html`<p>The person outside has heard: “${consentText}”</p>` : ''}
    <form method="post" action="/outbox/hang-up"><button name="call" value="${$id}">Hang up</button></form>
  </article>`;
}

/**
 * Shows the verification calls that aren't over, in the reverse of the store's order. The scope
 * decides who reads out the code: with one, the call asks for the code on the screen and the form
 * sends what is typed; without one, the call itself speaks the stored code.
 */
const verificationCallsOf = (store: Store) =>
  store
    .find(verificationCalls, { isOver: false })
    .reverse()
    .map(
      ({ $id, phoneNumber, scope, code, $createdAt }) => html`<article>
        <h3>Verification call to ${phoneNumber}</h3>
        <small>${time($createdAt)}</small>
        ${
          scope
            ? html`<p>“Please enter the code that you see on your screen.”</p>
                <form method="post" action="/outbox/code">
                  <label>Code <input name="code" inputmode="numeric" autocomplete="off" required /></label>
                  <button name="call" value="${$id}">Enter</button>
                </form>`
            : html`<p>“Your code is <strong>${code}</strong>.”</p>`
        }
      </article>`,
    );

function ringForm(store: Store) {
  // The option's value is the id of the number, because the ring handler searches by id and not by
  // the text shown.
  const numbers = noterraNumbers(store).map(
    ({ $id, value, memberName }) => html`<option value="${$id}">${memberName}, ${value}</option>`,
  );
  // A select without options would send no "to" at all, and the handler would refuse each such
  // call, so a sentence takes the form's place.
  if (numbers.length === 0) return html`<p>Nobody has a Noterra number yet.</p>`;
  return html`<form method="post" action="/outbox/call">
    <label>From <input name="from" type="tel" value="+16175550100" required /></label>
    <label>To <select name="to">${numbers}</select></label>
    <button>Call</button>
  </form>`;
}

/** Systems that teams have connected, each of which can be made to let Noterra in no more. */
function systemsOf(store: Store) {
  // Connections that fail isConnected are left out, so the form can't name them.
  const options = store
    .find(connections)
    .filter(isConnected)
    .map(({ $id, key, teamId, accountId }) => {
      // A connection with an accountId is shown under that account's name, one without it under
      // the team's. If the account or team is gone, the owner is undefined and the option still
      // renders, without a name.
      const owner = accountId ? store.get(accounts, accountId)?.name : store.get(teams, teamId)?.name;
      return html`<option value="${$id}">${findPart(key)?.integration} of ${owner}</option>`;
    });
  if (options.length === 0) return html`<p>No system is connected.</p>`;
  return html`<form method="post" action="/outbox/lock-out">
    <label>System <select name="connection">${options}</select></label>
    <button>Lock Noterra out</button>
  </form>`;
}

/** Most mails that the page shows, and most characters of each: open pages read them every second. */
const [MOST_MAILS, LONGEST_MAIL] = [200, 20_000];

/** Page with the calls and mails that would have left the machine, newest first. */
export async function outboxPage(service: Service, problem = ''): Promise<Response> {
  const { store } = service;
  // The limit is given to the store, so of 250 mails the 200 newest are read and the other 50
  // never reach the page.
  const newestFirst = store.findNewest(mails, MOST_MAILS);
  // The html tag escapes what is put into it, such as a mail's subject or the problem text. The
  // script goes through raw, because escaped quotes would no longer be JavaScript.
  const content = html`${problem ? html`<p role="alert">${problem}</p>` : ''}
        <p><a href="/calendar">Calendars and video calls</a></p>
        <h2>Calls</h2>
        ${ringForm(store)}
        <div id="calls" data-live>
          ${[...exchangeOf(service).calls].reverse().map(callOf)} ${verificationCallsOf(store)}
        </div>
        <h2>Connected systems</h2>
        ${systemsOf(store)}
        <h2>Mails</h2>
        <div id="mails" data-live>
          ${newestFirst.length === 0 ? html`<p>Nothing has been sent yet.</p>` : ''}
          ${newestFirst.map(
            ({ to, subject, text, link, $createdAt }) => html`<article>
              <h3>${subject}</h3>
              <small>To ${to}, ${time($createdAt)}</small>
              <p>${text.slice(0, LONGEST_MAIL)}</p>
              ${link ? html`<a href="${link}">${link}</a>` : ''}
            </article>`,
          )}
        </div>
        <script>${raw(SPEAKING)}</script>
        ${refreshing('/outbox')}`;
  // A refused form gets the whole page again with status 400. The default problem is empty and
  // therefore falsy, which gives 200.
  return ownPage('Outbox', content, problem ? 400 : 200);
}
