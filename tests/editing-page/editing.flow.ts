import type { Page } from '@playwright/test';
import { expect, expectAlert, test } from '../fixtures.ts';

test.use({ permissions: ['clipboard-read', 'clipboard-write'] });
test.beforeEach(async ({ page }) => {
  await page.goto('/tests/editing-page/index.html');
});

const notes = (page: Page) => page.getByRole('textbox', { name: 'Notes' });

/** Pastes rich text as if it came from another application. */
async function paste(page: Page, html: string) {
  await page.evaluate(async (text) => {
    const type = 'text/html';
    await navigator.clipboard.write([new ClipboardItem({ [type]: new Blob([text], { type }) })]);
  }, html);
  await notes(page).press('ControlOrMeta+v');
}

test('text keeps its form when it is saved, reopened, copied and pasted', async ({ page }) => {
  await notes(page).click();
  await page.getByRole('combobox', { name: 'Paragraph style' }).click();
  await page.getByRole('option', { name: 'Heading 1' }).click();
  await page.keyboard.type('Next steps');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Ordered List' }).click();
  await page.keyboard.type('Call Ada');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Bold' }).click();
  await page.keyboard.type('Write to Bo');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Enter');
  await paste(page, '<table><tr><th>Day</th><th>Who</th></tr><tr><td>Monday</td><td>Ada</td></tr></table>');

  await page.getByRole('button', { name: 'Save' }).click();
  const written = await notes(page).innerHTML();
  await page.reload();
  await expect(notes(page).getByRole('heading', { name: 'Next steps', level: 2 })).toBeVisible();
  await expect(notes(page).getByRole('listitem').nth(1).locator('strong')).toHaveText('Write to Bo');
  await expect(notes(page).getByRole('cell', { name: 'Monday' })).toBeVisible();
  expect(await notes(page).innerHTML()).toBe(written);

  const plain = 'Next steps\n1. Call Ada\n2. Write to Bo\n\nDay\tWho\nMonday\tAda';
  await notes(page).press('ControlOrMeta+a');
  await page.keyboard.press('ControlOrMeta+c');
  const plainField = page.getByRole('textbox', { name: 'Plain field' });
  await plainField.press('ControlOrMeta+v');
  await expect(plainField).toHaveValue(plain);
  const richField = page.getByRole('textbox', { name: 'Rich field' });
  await richField.press('ControlOrMeta+v');
  await expect(richField.getByRole('heading', { name: 'Next steps' })).toBeVisible();
});

test('a blank at the end is kept for the next word, and the layout of HTML adds none', async ({ page }) => {
  await notes(page).click();
  await page.keyboard.type('Python, ');
  await page.getByRole('button', { name: 'Save' }).click();
  await page.reload();
  await notes(page).click();
  await page.keyboard.press('End');
  await page.keyboard.type('Go');
  await expect(notes(page)).toHaveText('Python, Go');

  const laidOut = '<p>\n  Python\n</p>\n\n<ul>\n  <li>\n    <p>Go</p>\n  </li>\n</ul>\n';
  await page.evaluate((html) => localStorage.setItem('saved-text', html), laidOut);
  await page.reload();
  await expect(notes(page).getByRole('listitem')).toBeVisible();
  expect(await notes(page).locator('p').allTextContents()).toEqual(['Python', 'Go']);
});

test('rows and columns come and go by the menu of a table', async ({ page }) => {
  await notes(page).click();
  await paste(page, '<table><tr><td>A</td><td>B</td></tr></table>');
  const choose = async (cell: string, command: string) => {
    await notes(page).getByRole('cell', { name: cell }).click({ button: 'right' });
    await page.getByRole('menuitem', { name: command }).click();
  };
  await choose('A', 'Insert Row Below');
  await expect(notes(page).getByRole('row')).toHaveCount(2);
  await choose('B', 'Delete Column');
  await expect(notes(page).getByRole('cell')).toHaveText(['A', '']);
});

test('no letter is lost that follows a press at once, however late the page is painted', async ({ page }) => {
  // Narrow enough for the menu of formats.
  await page.setViewportSize({ width: 440, height: 800 });
  await page.evaluate(() => {
    const paint = requestAnimationFrame;
    window.requestAnimationFrame = (callback) => window.setTimeout(() => paint(callback), 1000);
  });
  const style = page.getByRole('combobox', { name: 'Paragraph style' });
  await notes(page).click();
  await style.click();
  await page.getByRole('option', { name: 'Heading 1' }).click();
  await page.keyboard.type('Next');
  await page.keyboard.press('Enter');
  await style.press('ArrowDown');
  await page.keyboard.press('Enter');
  await page.keyboard.type('call ');
  await page.getByRole('button', { name: 'Bold' }).click();
  await page.keyboard.type('Ada ');
  await page.getByRole('button', { name: 'Italic' }).press('Enter');
  await page.keyboard.type('now');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'More formats' }).click();
  await page.getByRole('menuitemcheckbox', { name: 'Bullet List' }).click();
  await page.keyboard.type('Write');
  await expect(page.getByRole('menu')).toBeHidden();
  await expect(notes(page)).toHaveText('Nextcall Ada nowWrite');
  await expect(notes(page).getByRole('heading')).toHaveText('Next');
  await expect(notes(page).locator('strong')).toHaveText('Ada now');
  await expect(notes(page).locator('em')).toHaveText('now');
  await expect(notes(page).getByRole('listitem')).toHaveText('Write');
  await page.getByRole('button', { name: 'More formats' }).click();
  await page.getByRole('menuitemcheckbox', { name: 'Ordered List' }).click();
  await page.keyboard.press('Enter');
  await page.keyboard.type('Call');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'More formats' }).click();
  await page.getByRole('menuitemcheckbox', { name: 'Bullet List' }).click();
  // In an empty item, it ends the list.
  await page.keyboard.press('Backspace');
  await page.keyboard.type('Later');
  await expect(notes(page).getByRole('listitem')).toHaveText(['Write', 'Call']);
  await expect(notes(page).locator('ul + p')).toHaveText('Later');

  await paste(page, '<table><tr><td>A</td></tr></table>');
  await notes(page).getByRole('cell').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Insert Row Below' }).click();
  await page.keyboard.type('Beside ');
  await expect(notes(page).getByRole('cell')).toHaveText(['Beside A', '']);
});

test('a limit stops typing, but takes nothing from a longer text that was stored', async ({ page }) => {
  const long = 'word '.repeat(100).trim();
  await page.evaluate((text) => localStorage.setItem('saved-text', `<p>${text}</p>`), long);
  await page.reload();
  await expect(notes(page)).toHaveText(long);
  await expect(page.getByText('506 / 400characters')).toBeVisible();
  await notes(page).click();
  await page.keyboard.type('more');
  await expect(notes(page)).toHaveText(long);

  await notes(page).press('ControlOrMeta+a');
  await page.keyboard.press('Delete');
  await expect(notes(page)).toHaveText('');
  await page.keyboard.press('ControlOrMeta+z');
  await expect(notes(page)).toHaveText(long);
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.press('ControlOrMeta+x');
  await expect(notes(page)).toHaveText('');
  await page.keyboard.press('ControlOrMeta+v');
  await expect(notes(page)).toHaveText(long);

  // A pasted text is neither cut nor dropped without a word.
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type('Short');
  for (const tooLong of [`<p>${long} more</p>`, `<p>${long}</p><p>more</p>`]) {
    await paste(page, tooLong);
    await expectAlert(page, 'This text is too long. At most 400 characters fit into the field.');
    await expect(notes(page)).toHaveText('Short');
  }

  // A text that the owner puts in place of the old one begins a new undo history.
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type('Typed');
  await page.getByRole('button', { name: 'Replace' }).click();
  await expect(notes(page)).toHaveText('Written by someone else');
  await notes(page).press('End');
  await page.keyboard.type('!');
  await page.keyboard.press('ControlOrMeta+z');
  await page.keyboard.press('ControlOrMeta+z');
  await expect(notes(page)).toHaveText('Written by someone else');
});

test('what is typed stays when an earlier state comes back late', async ({ page }) => {
  await page.clock.install({ time: 0 });
  await page.clock.pauseAt(60_000);
  await page.getByRole('checkbox', { name: 'Slow owner' }).check();
  await notes(page).click();
  // The owner takes as long as four to five keys do: the first "T" comes back when "T" stands there again.
  for (const key of ['T', 'e', 'h', 'Backspace', 'Backspace', ...'he cat']) {
    await page.keyboard.press(key);
    await page.clock.runFor(45);
  }
  await page.clock.runFor(1000);
  await expect(notes(page)).toHaveText('The cat');
});

test('a locked editor shows its text and takes none', async ({ page }) => {
  await notes(page).click();
  await page.keyboard.type('Fixed');
  await page.getByRole('button', { name: 'Lock' }).click();
  await expect(page.getByRole('toolbar')).toBeHidden();
  await expect(notes(page)).toHaveAttribute('contenteditable', 'false');
});

test('the drop zone takes one document and refuses the rest', async ({ page }) => {
  const drop = async (...files: [name: string, size: number][]) => {
    const dataTransfer = await page.evaluateHandle((dropped) => {
      const transfer = new DataTransfer();
      for (const [name, size] of dropped) transfer.items.add(new File([new Uint8Array(size)], name));
      return transfer;
    }, files);
    await page.getByLabel('Upload a document').dispatchEvent('drop', { dataTransfer });
  };
  const limit = 25 * 1024 * 1024;

  await drop(['offer.pdf', 10], ['notes.txt', 10]);
  await expectAlert(page, 'File Rejected');
  await drop(['photo.png', 10]);
  await expectAlert(page, 'File Rejected');
  await drop(['notes.txt', 10], ['long.pdf', limit + 1]);
  await expect(page.getByText('File exceeds 25 MB limit.')).toBeVisible();
  await expect(page.getByLabel('Selected file')).toHaveText('');

  await page.clock.install();
  await drop(['offer.pdf', limit]);
  await expect(page.getByText('25.00 MB')).toBeVisible();
  await expect(page.getByText('File exceeds 25 MB limit.')).toBeHidden();
  await expect(page.getByLabel('Selected file')).toHaveText('offer.pdf');
  await page.getByRole('button', { name: 'Remove file' }).click();
  await expect(page.getByText('Click to Upload')).toBeVisible();
  // No timer of the removed file may call it ready again.
  await page.clock.pauseAt(Date.now() + 60_000);
  await drop(['notes.txt', 512]);
  await expect(page.getByRole('progressbar')).toBeVisible();
  await expect(page.getByText('512 bytes')).toBeVisible();
});

test('copying works where the browser refuses its newer clipboard', async ({ page }) => {
  await page.evaluate(() => {
    navigator.clipboard.write = () => Promise.reject(new Error('refused'));
  });
  await notes(page).click();
  await page.keyboard.type('Fish & Chips');
  await page.getByRole('button', { name: 'Copy' }).click();
  await expectAlert(page, 'Copied to clipboard');
  const plainField = page.getByRole('textbox', { name: 'Plain field' });
  await plainField.press('ControlOrMeta+v');
  await expect(plainField).toHaveValue('Fish & Chips');
});
