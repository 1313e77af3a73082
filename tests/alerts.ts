import { type BrowserContext, expect, type Page } from '@playwright/test';

declare global {
  interface Window {
    /** Texts of the alerts that the page has shown and that no test has asked for yet. */
    shownAlerts?: string[];
  }
}

/** Lets pages remember their alerts: each is shown for five seconds, in which a busy machine may not look. */
export const keepAlerts = (pages: Page | BrowserContext) =>
  pages.addInitScript(() => {
    if (window.shownAlerts) return;
    const shown: string[] = [];
    window.shownAlerts = shown;
    const observer = new MutationObserver((changes) => {
      for (const { addedNodes } of changes) {
        for (const node of addedNodes) {
          const alert = node instanceof Element ? node.querySelector('[role=alert]') : null;
          if (alert) shown.push(alert.textContent);
        }
      }
    });
    // Alerts lie at the end of the page, in none of its other elements.
    addEventListener('DOMContentLoaded', () => observer.observe(document.body, { childList: true }));
  });

/** Waits for an alert with the text, or finds one that is gone. The next call looks at later alerts only. */
export async function expectAlert(page: Page, text: string | RegExp) {
  const matching = typeof text === 'string' ? expect.stringContaining(text) : expect.stringMatching(text);
  let shown: string[] = [];
  const read = async () => {
    shown = await page.evaluate(() => window.shownAlerts ?? []);
    return shown;
  };
  await expect.poll(read).toContainEqual(matching);
  const isMeant = (alert: string) => (typeof text === 'string' ? alert.includes(text) : text.test(alert));
  await page.evaluate((count) => window.shownAlerts?.splice(0, count), shown.findIndex(isMeant) + 1);
}
