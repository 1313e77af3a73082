import { Chip, Divider, IconButton, Paper, Skeleton, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { AppIcon } from '../../ui/app-icon.tsx';
import { OverflowToolTip } from '../../ui/overflow-tooltip.tsx';
import { PhoneNumber } from '../../ui/phone-number.tsx';
import type { Person } from '../persons.ts';

export type ContactListName = 'emails' | 'phoneNumbers';

interface Props {
  person: Person;
  /** Opens a list's dialog. The page owns it, so that it stays open when a resized window moves the lists. */
  onEdit: (list: ContactListName) => void;
}

interface ListProps {
  label: string;
  editLabel: string;
  entries: Person['emails'];
  /** Text shown while the list is empty. */
  hint: string;
  onEdit: () => void;
}

/** A person's e-mail addresses or phone numbers, with a button to edit them. */
function ContactList({ label, editLabel, entries = [], hint, onEdit }: ListProps) {
  const edit = (
    <IconButton aria-label={editLabel} size="small" onClick={onEdit} sx={{ my: -0.5 }}>
      <AppIcon icon={entries.length > 0 ? 'mdi:pencil-outline' : 'mdi:plus'} />
    </IconButton>
  );
  return (
    <ContactRow label={label}>
      {entries.length === 0 && (
        <Entry>
          <Typography sx={{ color: 'text.disabled' }}>{hint}</Typography>
          {edit}
        </Entry>
      )}
      {entries.map(({ value, type }, index) => (
        <Entry key={`${index} ${value}`}>
          <OverflowToolTip
            color="text.secondary"
            drawn={<PhoneNumber value={value} />}
            sx={{ width: 'auto' }}
          >
            {value}
          </OverflowToolTip>
          <Chip size="small" variant="outlined" label={type} sx={{ flexShrink: 0 }} />
          {index === entries.length - 1 && edit}
        </Entry>
      ))}
    </ContactRow>
  );
}

const Entry = ({ children }: { children: ReactNode }) => (
  <Stack component="li" direction="row" sx={{ alignItems: 'center', gap: 1, minHeight: 32 }}>
    {children}
  </Stack>
);

/** A labelled row. In narrow windows the label moves above the entries. */
const ContactRow = ({ label, children }: { label: string; children: ReactNode }) => (
  <Stack direction={{ xs: 'column', sm: 'row', lg: 'column', xl: 'row' }} sx={{ columnGap: 1 }}>
    <Typography component="h3" sx={{ width: 120, flexShrink: 0, fontWeight: 600, lineHeight: '32px' }}>
      {label}
    </Typography>
    <Stack component="ul" sx={{ flexGrow: 1, minWidth: 0, gap: 0.5, listStyle: 'none' }}>
      {children}
    </Stack>
  </Stack>
);

interface FrameProps {
  phoneLabel: string;
  noEmails: string;
  noPhoneNumbers: string;
}

const ContactInfo = ({ person, onEdit, phoneLabel, noEmails, noPhoneNumbers }: Props & FrameProps) => (
  <ContactFrame>
    <ContactList
      label="Emails"
      editLabel="Edit emails"
      entries={person.emails}
      hint={noEmails}
      onEdit={() => onEdit('emails')}
    />
    <ContactList
      label={phoneLabel}
      editLabel="Edit phone numbers"
      entries={person.phoneNumbers}
      hint={noPhoneNumbers}
      onEdit={() => onEdit('phoneNumbers')}
    />
  </ContactFrame>
);

const ContactFrame = ({ children }: { children: ReactNode }) => (
  <section>
    <Typography variant="h4" component="h2">
      Contact Info
    </Typography>
    <Divider sx={{ my: 2 }} />
    <Stack sx={{ gap: 2 }}>{children}</Stack>
  </section>
);

export function ContactPanelSkeleton() {
  return (
    <ContactFrame>
      {['Emails', 'Phone Numbers'].map((label) => (
        <ContactRow key={label} label={label}>
          {[0, 1].map((index) => (
            <Entry key={index}>
              <Skeleton width={180} />
              <Skeleton variant="rounded" width={60} height={24} sx={{ borderRadius: 100 }} />
            </Entry>
          ))}
        </ContactRow>
      ))}
    </ContactFrame>
  );
}

/** Contact details beside the person's tabs, for wide windows. */
export const ContactPanel = (props: Props) => (
  <Paper variant="outlined" sx={{ p: 2 }}>
    <ContactInfo
      {...props}
      phoneLabel="Phone Numbers"
      noEmails="Enter email address"
      noPhoneNumbers="Enter phone number"
    />
  </Paper>
);

/** Contact details as one of the tabs, for narrow windows. */
export const ContactInfoTab = (props: Props) => (
  <ContactInfo
    {...props}
    phoneLabel="Phon Numbers"
    noEmails="No email addresses"
    noPhoneNumbers="No phone numbers"
  />
);
