/*
 * Checks branding in two ways: through the service, for what is stored and who may read or change
 * it, and by calling renderLayout directly, for the HTML that comes out. The direct tests start
 * from a completed default branding and change its header alone.
 */
import { expect, it } from 'vitest';
import type { DocumentBrandingConfig } from '../../src/branding/branding.ts';
import { completeBranding } from '../../src/branding/branding-form.ts';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { renderLayout } from './render.ts';

const { ask, add } = serviceInMemory();
const { teams } = endpoints.v1;

const LOGO = 'data:image/png;base64,iVBORw0KGgo=';

/**
 * Fields given here replace the default ones whole. The tests of the HTML need
 * completeBranding(null) to be switched on, since renderLayout otherwise gives an empty object.
 */
function brandingWith(header: Partial<DocumentBrandingConfig['header']>): DocumentBrandingConfig {
  const branding = completeBranding(null);
  return { ...branding, header: { ...branding.header, ...header } };
}

const shown = (value: string) => ({ isEnabled: true, value });

it('keeps the header, footer and colours while it is switched off', async () => {
  const admin = add('Admin');
  const path = teams.updateDocumentBrandingConfig(admin.teamId);
  expect((await ask(admin, 'GET', path)).data).toBeNull();
  await ask(admin, 'PUT', path, { isEnabled: true });
  expect((await ask(admin, 'GET', path)).data).toEqual({ isEnabled: true });
  const branding = brandingWith({ tagline: shown('Harbour'), logoImage: shown(LOGO), color: '#123456' });
  await ask(admin, 'PUT', path, branding);
  // Sends the switch alone: the header saved a step earlier must survive, as the next line checks.
  await ask(admin, 'PUT', path, { isEnabled: false });
  expect((await ask(admin, 'GET', path)).data).toEqual({ ...branding, isEnabled: false });
  expect((await ask(admin, 'GET', teams.getBrandingLayout(admin.teamId))).content).toEqual({});
});

it('lets members see it who may, and change it who may', async () => {
  const contributor = add('Contributor');
  const { teamId } = contributor;
  const path = teams.updateDocumentBrandingConfig(teamId);
  expect(await ask(contributor, 'GET', path)).toMatchObject({ status: 200 });
  expect(await ask(contributor, 'POST', teams.getDocumentBrandingPreview(teamId), {})).toMatchObject({
    status: 200,
  });
  expect(await ask(contributor, 'PUT', path, { isEnabled: true })).toMatchObject({ status: 403 });
  // The admin joins the same team and may edit, so the 400 comes from the unknown template and not
  // from a missing permission.
  expect(await ask(add('Admin', teamId), 'PUT', path, { header: { templateId: '9-header' } })).toMatchObject({
    status: 400,
  });
});

it('shows texts as they were typed, and drops what is no colour, font or picture', () => {
  const { header = '' } = renderLayout(
    brandingWith({
      tagline: shown('<script>alert(1)</script> & Sons'),
      caption: { isEnabled: false, value: 'Left out' },
      logoImage: shown('https://elsewhere.example/pixel.png'),
      headerImage: shown(`${LOGO}" onerror="alert(1)`),
      color: 'red;background:url(https://elsewhere.example)',
      font: 'Comic"><script>',
    }),
  );
  expect(header).toContain('&lt;script&gt;alert(1)&lt;/script&gt; &amp; Sons');
  // Neither picture gives an img tag: one address is no data address, and the other has a quote,
  // which is outside the base64 alphabet.
  expect(header).not.toMatch(/<script|elsewhere|onerror|<img|Comic|Left out/);
  expect(header).toContain('body{margin:0}');
  expect(renderLayout(brandingWith({ logoImage: shown(LOGO) })).header).toContain(`src="${LOGO}"`);
  // Without any text or picture there is no empty coloured band but an empty string.
  expect(renderLayout(brandingWith({}))).toMatchObject({ header: '', footer: '' });
});

// Brightness decides, with 150 as the limit. #0b3c49 gives 11 × 0.299 + 60 × 0.587 + 73 × 0.114,
// about 47, so its veil is white; #ffe9a8 gives about 232, so its veil is dark. Without a colour
// the text is white, at 255, and the veil dark again.
it.each([
  ['#0b3c49', '#ffffff'],
  ['#ffe9a8', '#1a1a1a'],
  [null, '#1a1a1a'],
])('puts text of the colour %s on a veil on which it can be read', (fontColor, veil) => {
  const { header } = renderLayout(
    brandingWith({ templateId: '3-header', headerImage: shown(LOGO), tagline: shown('Harbour'), fontColor }),
  );
  // The veil's code goes on with two digits for its opacity, so the expected text ends before
  // them.
  expect(header).toContain(`--on-picture:${fontColor ?? '#ffffff'};--veil:${veil}`);
});
