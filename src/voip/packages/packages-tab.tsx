import { Accordion, AccordionDetails, AccordionSummary, Box, Button, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import { openSupportMail } from '../../core/support-mail.ts';
import { type TeamMember, useTeamMembers } from '../../members/team-members.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { PanelHead } from '../../ui/panel-head.tsx';
import { useCallingPackages } from './calling-packages.ts';
import { PackageAssignmentTable } from './package-assignment-table.tsx';
import { PackageSummaryTable } from './package-summary-table.tsx';

const NO_MEMBERS: TeamMember[] = [];

/** Settings page for the team's calling packages and their assignment to members. */
export function PackagesTab() {
  const { teamId = '' } = useParams();
  const packages = useCallingPackages(teamId);
  const members = useTeamMembers(teamId);
  const isRead = packages.data !== undefined && members.data !== undefined;
  const teamMembers = members.data?.memberships ?? NO_MEMBERS;
  const contact = () => openSupportMail('VoIP Billing');

  return (
    <>
      <PanelHead title="VoIP Calling Packages">
        <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1 }}>
          <Button
            size="small"
            variant="outlined"
            color="grey"
            startIcon={<AppIcon icon="mdi:open-in-new" />}
            onClick={contact}
          >
            See VoIP Usage
          </Button>
          <Button size="small" variant="outlined" color="grey" onClick={contact}>
            Contact Support
          </Button>
        </Stack>
      </PanelHead>
      {packages.isLoadingError || members.isLoadingError ? (
        <NotLoaded
          message="The calling packages couldn't be loaded."
          onRetry={() => {
            if (packages.isLoadingError) packages.refetch();
            if (members.isLoadingError) members.refetch();
          }}
        />
      ) : (
        <>
          <Section title="Packages Summary">
            <PackageSummaryTable
              packages={isRead ? packages.data : undefined}
              memberCount={teamMembers.length}
            />
          </Section>
          {isRead && packages.data.length > 0 && (
            <Section
              title="Team Member Package Assignments"
              text="Unlimited packages are assigned per user. All calls from any numbers owned by that user will use the assigned package where applicable."
            >
              <PackageAssignmentTable teamId={teamId} teamMembers={teamMembers} packages={packages.data} />
            </Section>
          )}
        </>
      )}
    </>
  );
}

interface SectionProps {
  title: string;
  text?: string;
  children: ReactNode;
}

const Section = ({ title, text, children }: SectionProps) => (
  <Accordion defaultExpanded disableGutters sx={{ mb: 2 }}>
    <AccordionSummary expandIcon={<AppIcon icon="mdi:chevron-down" />}>
      <Box component="span" sx={{ py: 1 }}>
        <Typography variant="h4" component="span" sx={{ display: 'block' }}>
          {title}
        </Typography>
        {text && (
          <Typography variant="body2" component="span" color="textSecondary">
            {text}
          </Typography>
        )}
      </Box>
    </AccordionSummary>
    <AccordionDetails sx={{ p: 0 }}>{children}</AccordionDetails>
  </Accordion>
);
