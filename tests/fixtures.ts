import path from 'node:path';
import { test as base, type Page } from '@playwright/test';
import { readSettings } from '../service/server/settings.ts';
import { Store } from '../service/server/store.ts';
import { addMember, type Member, makeTeam } from '../service/teams/make-team.ts';
import type { RoleName } from '../service/teams/predefined-roles.ts';
import { keepAlerts } from './alerts.ts';

export { expect } from '@playwright/test';
export { expectAlert } from './alerts.ts';

// A flow is a test in tests/**/*.flow.ts. It runs beside others on a machine that may be busy, so
// - it has a team of its own (`team`), and prepares records in `store` rather than by clicking;
// - it signs in straight to the address that it is about: each page that is loaded costs seconds;
// - it waits for what happens (`expect`, `expect.poll`, `waitForResponse`), never for a time, and sets no limits
//   of its own. What must last is held by a promise in `page.route`; what takes its time runs on `page.clock`,
//   or is over for the service with `letMinutesPass`;
// - it asks for alerts with `expectAlert`, since they go by themselves.
// A page that only tests need lies in tests/NAME/index.html and is served under that address.

export const PASSWORD = 'Correct-Horse-1';

/** A team of the test's own, with its owner. */
export interface TestTeam {
  $id: string;
  name: string;
  owner: Member;
  add(role: RoleName, name?: string): Member;
}

/** Opens a page as a member who has signed in before. */
export type SignIn = (page: Page, member: Member, address?: string) => Promise<void>;

interface TestFixtures {
  team: TestTeam;
  signIn: SignIn;
}

interface WorkerFixtures {
  /** The data of the running service. */
  store: Store;
}

let count = 0;

export const test = base.extend<TestFixtures, WorkerFixtures>({
  store: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright asks for a pattern
    async ({}, use) => {
      const store = new Store(path.join(readSettings().dataFolder, 'noterra.sqlite'));
      await use(store);
      store.close();
    },
    { scope: 'worker' },
  ],

  team: async ({ store }, use, { workerIndex, title }) => {
    const name = `Team of "${title}"`.slice(0, 60);
    const $id = makeTeam(store, name);
    const add = (role: RoleName, memberName = `${role} Example`) => {
      const email = `member-${workerIndex}-${count++}@tests.example`;
      return addMember(store, $id, { name: memberName, email, role, password: PASSWORD });
    };
    await use({ $id, name, owner: add('Owner', 'Olga Owner'), add });
  },

  context: async ({ context }, use) => {
    await keepAlerts(context);
    await use(context);
  },

  // biome-ignore lint/correctness/noEmptyPattern: Playwright asks for a pattern
  signIn: async ({}, use) => {
    await use(async (page, member, address = '/app') => {
      const { access, refresh } = await member.signIn();
      await keepAlerts(page);
      // Any file of the interface's origin will do to reach its storage.
      await page.goto('/favicon/favicon.svg');
      await page.evaluate(
        ([accessToken, refreshToken]) => {
          localStorage.setItem('X-Access-Token', accessToken!);
          localStorage.setItem('X-Refresh-Token', refreshToken!);
        },
        [access, refresh],
      );
      await page.goto(address);
    });
  },
});

/** Lets a page know that its member comes back to the window. */
export const returnTo = (page: Page) =>
  page.evaluate(() => window.dispatchEvent(new Event('visibilitychange')));

/** Opens a page without loading it, which would end the calls of this window. */
export const openWithin = (page: Page, address: string) =>
  page.evaluate((url) => {
    history.pushState({}, '', url);
    dispatchEvent(new PopStateEvent('popstate'));
  }, address);

/** Has the browser take its time to open a database, as on a computer that does much else. */
export const openDatabasesLate = (page: Page) =>
  page.addInitScript(() => {
    const open = IDBFactory.prototype.open;
    IDBFactory.prototype.open = function (...wanted) {
      const opening = open.apply(this, wanted);
      const listen = opening.addEventListener.bind(opening);
      opening.addEventListener = (type: string, tell: EventListener) =>
        listen(type, type === 'success' ? (event) => setTimeout(tell, 8000, event) : tell);
      return opening;
    };
  });
