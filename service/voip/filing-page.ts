import { html } from 'hono/html';
import { ownPage } from '../server/own-pages.ts';
import { Refusal } from '../server/refusal.ts';
import { type Asks, aForm, type Context, type SendsForm } from '../server/routing.ts';
import type { Stored } from '../server/store.ts';
import { type FILING_PATH, type Filing, filings } from './filings.ts';

type FilingContext = Context<typeof FILING_PATH>;

const FIELDS = [
  { name: 'name', label: 'Full legal name' },
  { name: 'number', label: 'Registration or passport number' },
  { name: 'street', label: 'Street and number' },
  { name: 'town', label: 'Postal code and town' },
];

function findFiling({ store, params }: FilingContext, key: FormDataEntryValue | null): Filing & Stored {
  const filing = store.get(filings, params.inquiryId);
  if (!filing || filing.key !== key) throw new Refusal(404, 'inquiry_not_found');
  return filing;
}

const notice = (title: string, text: string) =>
  ownPage(
    title,
    html`<h2>${title}</h2>
      <p role="status">${text}</p>`,
  );

const formOf = ({ key, answers }: Filing, problem = '') =>
  ownPage(
    'Identity and Address',
    html`<h2>Identity and Address</h2>
      <p>Tell the telephone company who will use these numbers, and where.</p>
      <form method="post">
        <input type="hidden" name="key" value="${key}" />
        ${FIELDS.map(
          ({ name, label }) => html`<label style="flex: 1 1 16rem">
            ${label} <input name="${name}" value="${answers[name] ?? ''}" required maxlength="200" />
          </label>`,
        )}
        <div style="flex: 1 0 100%">
          <button name="step" value="submit">Submit</button>
          <button name="step" value="save" formnovalidate>Save for later</button>
        </div>
      </form>
      ${problem ? html`<p role="alert">${problem}</p>` : ''}`,
    problem ? 400 : 200,
  );

/** Form that the telephone company would show for a filing. */
export function showFiling(context: FilingContext & Asks<'key'>): Promise<Response> {
  const filing = findFiling(context, context.query.get('key'));
  return filing.status === 'submitted' ? tellSubmitted() : formOf(filing);
}

const tellSubmitted = () =>
  notice('Submitted', 'Thank you. This is being reviewed. You can close this window now.');

export async function takeFiling(context: FilingContext & SendsForm): Promise<Response> {
  const fields = await context.body(aForm);
  const filing = findFiling(context, fields.get('key'));
  if (filing.status === 'submitted') return tellSubmitted();
  const answers = Object.fromEntries(
    FIELDS.map(({ name }) => [name, String(fields.get(name) ?? '').slice(0, 200)]),
  );
  const isComplete = FIELDS.every(({ name }) => answers[name]?.trim());
  const isSubmitted = fields.get('step') === 'submit' && isComplete;
  context.store.update(filings, filing.$id, {
    answers,
    ...(isSubmitted ? { status: 'submitted', submittedAt: Date.now() } : {}),
  });
  if (isSubmitted) return tellSubmitted();
  if (fields.get('step') === 'submit') return formOf({ ...filing, answers }, 'Please fill in every field.');
  return notice('Saved', 'Nothing is submitted yet. You can close this window and go on later.');
}
