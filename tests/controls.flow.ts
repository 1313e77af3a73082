/*
 * Drives the gallery page in a real browser and checks how controls look, take keyboard focus,
 * accept pasted or typed text and report mistakes. Each test loads the gallery anew through one
 * helper, so nothing that a test changes reaches the next. Expected colours are written as hex and
 * converted to the form that computed styles have. Assertions on locators retry until they hold,
 * whereas positions and values read straight from the page are compared once, so something visible
 * is awaited before them.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';

const open = (page: Page) => page.goto('/tests/gallery/index.html');

/**
 * Reads the pairs of hex digits after the "#", at 1, 3 and 5. "#3E4551" becomes "rgb(62, 69, 81)",
 * which is how a browser reports an opaque computed colour. The comma and space of the join
 * matter, since the strings are compared as they are.
 */
const rgb = (hex: string) =>
  `rgb(${[1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)).join(', ')})`;

test('controls have the looks that their names promise', async ({ page }) => {
  await open(page);
  // Without exact, a name matches as a part of longer labels and in any case, so one locator could
  // find several buttons and fail as ambiguous.
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const looks: [Locator, Record<string, string>][] = [
    [button('contained-icon small'), { width: '32px', height: '32px' }],
    [button('outlined-icon small'), { width: '34px', height: '34px' }],
    [button('outlined-icon xlarge'), { width: '56px', height: '56px', padding: '12px' }],
    [button('contained xlarge'), { height: '56px', 'font-size': '18px' }],
    [button('contained grey'), { 'background-color': rgb('#3E4551') }],
    [button('contained-icon grey'), { 'background-color': rgb('#555B66') }],
    [button('contained secondary'), { 'background-color': rgb('#FF5E00'), 'box-shadow': 'none' }],
    [
      button('outlined-icon disabled'),
      { 'background-color': rgb('#9D9EA3'), color: rgb('#FFFFFF'), 'border-color': rgb('#CD05FF') },
    ],
    [button('outlined disabled'), { 'background-color': 'rgba(0, 0, 0, 0)', 'border-color': rgb('#CCCBCC') }],
    [
      page.locator('.MuiChip-root', { hasText: 'filled secondary' }),
      { 'background-color': rgb('#F2FFEB'), color: rgb('#B84300'), height: '24px' },
    ],
    [
      page.locator('.MuiChip-root', { hasText: 'filled brand' }),
      { 'background-color': rgb('#FBD3BC'), color: rgb('#318500') },
    ],
    [page.getByText('plain text'), { 'font-size': '14px', 'font-family': 'InstrumentSans, Arial' }],
    [page.getByText('h4 Meetings'), { 'line-height': '19.2px', 'font-family': 'SourceSerif4, Arial' }],
    [page.getByRole('alert').first(), { 'background-color': rgb('#C6F7D6') }],
    [page.getByRole('textbox', { name: 'Name' }), { height: '22px', padding: '0px' }],
  ];
  // A soft expectation notes its failure and lets the loops go on, so one run reports each
  // property that is off instead of the first alone. The test still fails at its end.
  for (const [control, look] of looks) {
    for (const [property, value] of Object.entries(look))
      await expect.soft(control).toHaveCSS(property, value);
  }
});

test('the keyboard focus is seen on every kind of button', async ({ page }) => {
  await open(page);
  // Focus set by a script need not count as keyboard focus, for which browsers keep the
  // :focus-visible styles. Stepping back with Shift+Tab and forward with Tab returns to the same
  // button by keyboard, so that its focus style applies.
  const reach = async (name: string) => {
    const button = page.getByRole('button', { name, exact: true });
    await button.focus();
    await page.keyboard.press('Shift+Tab');
    await page.keyboard.press('Tab');
    return button;
  };
  await expect(await reach('contained success')).toHaveCSS('outline-color', rgb('#AB00D6'));
  await expect(await reach('outlined grey')).toHaveCSS('outline-color', rgb('#6D727A'));
  await expect(await reach('text secondary')).toHaveCSS('background-color', rgb('#EDFCF2'));
});

test('a one-time code can be pasted, and dialogs keep to narrow windows', async ({ page }) => {
  await page.setViewportSize({ width: 400, height: 800 });
  await open(page);
  const code = page.getByRole('textbox', { name: 'One-time code' });
  await code.focus();
  // A paste event made by a script inserts no text by itself. The value can therefore come from
  // the page's own handler alone, which has to drop the space: "123 456" ends up as "123456".
  await page.evaluate(() => {
    const data = new DataTransfer();
    data.setData('text/plain', '123 456');
    document.activeElement!.dispatchEvent(
      new ClipboardEvent('paste', { clipboardData: data, bubbles: true }),
    );
  });
  await expect(code).toHaveValue('123456');
  // Another code takes the place of the whole one.
  await code.click();
  // Puts in all six digits with a single input event and no key events, so they arrive as one text
  // and not digit by digit.
  await page.keyboard.insertText('654321');
  await expect(code).toHaveValue('654321');

  // Its buttons are in view beside a content that scrolls, and a failure doesn't move them.
  await page.getByRole('button', { name: 'Open form' }).click();
  const dialog = page.getByRole('dialog');
  const save = dialog.getByRole('button', { name: 'Save' });
  // A ratio of 1 asks for the whole button; by default a single visible pixel would do.
  await expect(save).toBeInViewport({ ratio: 1 });
  // The position below is read once, without retries, so the dialog must have finished fading in
  // first.
  await expect(dialog).toHaveCSS('opacity', '1');
  const place = await save.boundingBox();
  await save.click();
  await expect(dialog.getByRole('alert')).toBeInViewport({ ratio: 1 });
  // The alert was awaited just before, so this compares the layout with the message in place. An
  // equal box means the same position and the same size.
  expect(await save.boundingBox()).toEqual(place);
  await page.keyboard.press('Escape');
  await expect(dialog).toBeHidden();
  // A document wider than the 400 pixels of the window would scroll sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(400);
});

test('a form tells of mistakes without moving its buttons, and cuts what is too long', async ({ page }) => {
  // High enough that nothing scrolls to the first mistake.
  await page.setViewportSize({ width: 1280, height: 2000 });
  await open(page);
  const save = page.getByRole('button', { name: 'Save', exact: true });
  // Taken before the first attempt to save, as the place that the button must still have once the
  // messages are shown.
  const place = await save.boundingBox();
  await save.click();
  await expect(page.getByText('Record type is a required field')).toBeVisible();
  expect(await save.boundingBox()).toEqual(place);

  const name = page.getByRole('textbox', { name: 'Name' });
  await name.focus();
  // The text has 33 characters, of which the first 20 stay: "A name that goes bey". The counter
  // then reads 20/20.
  await page.keyboard.insertText('A name that goes beyond its limit');
  await expect(name).toHaveValue('A name that goes bey');
  await expect(page.getByText('20/20')).toBeVisible();
});

test('a phone number is read as people write and correct it', async ({ page }) => {
  await open(page);
  const field = page.getByPlaceholder('Enter phone number');
  const number = page.getByRole('status');
  await expect(field).toHaveValue('+49 30 901820');
  await field.fill('');
  // Key by key, since a field that formats may take the first digits for something else.
  await field.pressSequentially('0044 20 7946 0118');
  await expect(number).toHaveText('+442079460118');
  // Two steps left put the caret between "01" and "18" of the last group. Backspace takes the 1
  // and the new 0 fills its place, so 0118 becomes 0018. This works only if formatting leaves the
  // caret where the person is typing and doesn't send it to the end.
  for (const key of ['ArrowLeft', 'ArrowLeft', 'Backspace', '0']) await field.press(key);
  await expect(field).toHaveValue('00 44 20 7946 0018');
  await expect(number).toHaveText('+442079460018');
  // A digit typed at the very start has to stay there, with the end of the number untouched.
  await field.press('Home');
  await field.press('9');
  await expect(field).toHaveValue(/^9.*0018$/);

  await field.fill('');
  await field.pressSequentially('(202) 555-0192 x12');
  // The number was typed without a country code while Germany was chosen. Changing the country has
  // the same digits read anew: +1 goes in front, and "x12" becomes the extension after the comma.
  await page.getByRole('button', { name: 'Country: Germany' }).click();
  await page.getByPlaceholder('Search...').fill('united st');
  await page.getByRole('menuitem', { name: 'United States +1' }).click();
  await expect(number).toHaveText('+12025550192,12');
  // The pasted number brings its own +44, which wins over the chosen United States, and the "(0)"
  // for calls within the country is left out. The event is cancelable, so a handler can keep the
  // browser's own insertion away.
  await field.evaluate((input) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', '+44 (0)20 7946 0018');
    input.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  });
  await expect(number).toHaveText('+442079460018');
});

test('only a text that is cut off shows itself in full', async ({ page }) => {
  await open(page);
  await page.getByText('Short', { exact: true }).hover();
  // An absent tooltip passes toBeHidden at once, so the test first gives it time in which it could
  // have appeared.
  await page.waitForTimeout(800);
  await expect(page.getByRole('tooltip')).toBeHidden();
  await page.getByText('A name that is much too long').hover();
  await expect(page.getByRole('tooltip')).toHaveText('A name that is much too long for its place');
});
