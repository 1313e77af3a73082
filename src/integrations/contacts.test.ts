import { expect, it } from 'vitest';
import { formatContactList, type IntegrationContact } from './contacts.ts';

const contact = (name: string, more: Partial<IntegrationContact> = {}): IntegrationContact => ({
  id: name,
  name,
  emails: [],
  phoneNumbers: [],
  ...more,
});

it('tells records apart by address, and by kind only in a mixed list', () => {
  const ada = contact('Ada', { type: 'candidate', emails: ['ada@a.example'], phoneNumbers: ['+1'] });
  const bo = contact('Bo (Acme)', { type: 'contact', emails: ['bo@b.example'] });
  const cy = contact('Cy', { type: 'lead', phoneNumbers: ['+2'] });
  const texts = (...contacts: IntegrationContact[]) =>
    formatContactList(contacts).map(({ name }) => name.replace(/ +/g, ' ').trim());
  expect(texts(ada, cy)).toEqual(['Ada (ada@a.example)', 'Cy (+2)']);
  expect(texts(ada, bo, cy)).toEqual(['Ada (ada@a.example) - Candidate', 'Bo (Acme) - Contact', 'Cy (+2)']);
});
