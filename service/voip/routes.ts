import { paths } from '../../src/core/api/paths.ts';
import { anyone, del, get, may, post, put } from '../server/routing.ts';
import { readBilling } from './billing.ts';
import { openPortal, PORTAL_PATH, showPortal } from './billing-portal.ts';
import { listBundles, registerTeam, resumeBundle, startBundle } from './bundles.ts';
import { giveSeat, listPackages, takeSeat } from './calling-packages.ts';
import { showFiling, takeFiling } from './filing-page.ts';
import { FILING_PATH } from './filings.ts';
import {
  assignNumber,
  changeScope,
  claimNumbers,
  listNumbers,
  listOffers,
  releaseNumber,
  unassignNumber,
} from './phone-numbers.ts';

const { billing, createBillingPortal, phoneNumbers, productSubscription } = paths.v1.teams;
const { regulatoryCompliance } = phoneNumbers;
const owner = may('*');

export const voipRoutes = [
  get(phoneNumbers.getPhoneNumbers, owner, listNumbers),
  post(phoneNumbers.assignPhoneNumber, owner, assignNumber),
  del(phoneNumbers.unassignPhoneNumber, owner, unassignNumber),
  del(phoneNumbers.releasePhoneNumber, owner, releaseNumber),
  post(phoneNumbers.changePhoneNumberScope, owner, changeScope),
  get(phoneNumbers.availablePhoneNumbers, owner, listOffers),
  post(phoneNumbers.purchasePhoneNumbers, owner, claimNumbers),

  get(regulatoryCompliance.getRegulatoryBundles, owner, listBundles),
  put(regulatoryCompliance.initializeBundle, owner, startBundle),
  get(regulatoryCompliance.resumeRegulatoryBundle, owner, resumeBundle),
  post(regulatoryCompliance.configureCustomerProfile, owner, registerTeam),
  get(FILING_PATH, anyone, showFiling),
  post(FILING_PATH, anyone, takeFiling),

  get(productSubscription.getCallingPackages, owner, listPackages),
  post(productSubscription.assignCallingPackage, owner, giveSeat),
  del(productSubscription.unAssignCallingPackage, owner, takeSeat),

  get(billing.voip, may('billing.view'), readBilling),
  post(createBillingPortal, may('billing.edit'), openPortal),
  get(PORTAL_PATH, anyone, showPortal),
];
