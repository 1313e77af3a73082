import { appPaths } from '../../src/core/app-paths.ts';
import { interfaceLink } from '../server/interface-link.ts';
import type { Context } from '../server/routing.ts';
import { kind } from '../server/store.ts';

/** Links that members share to recommend Noterra; the id is the account's. */
const referralLinks = kind<{ url: string }>('referral-links');

export const readReferralLink = ({ store, caller }: Context) => ({
  url: store.get(referralLinks, caller.account.$id)?.url,
});

/** The member's link, made at the first request. */
export function makeReferralLink(context: Context): { url: string } {
  const { store, caller } = context;
  const { $id } = caller.account;
  return store.transaction(() => {
    const known = store.get(referralLinks, $id);
    const url = known?.url ?? interfaceLink(context, appPaths.home, { referral: $id.slice(-8) });
    if (!known) store.insert(referralLinks, { $id, url });
    return { url };
  });
}
