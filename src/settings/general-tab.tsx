import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import { CallerIdSettings } from '../telephony/caller-id-settings.tsx';
import { VoicemailSettings } from '../telephony/voicemail-settings.tsx';
import { SettingsSection } from '../ui/settings-section.tsx';

/** The member's own settings in the team. */
export function GeneralTab() {
  const { teamId = '' } = useParams();
  return (
    <SettingsSection title="VoIP Phone Settings">
      <Stack sx={{ gap: 3 }}>
        <Row title="Caller ID" description="The numbers that people see when you call them.">
          <CallerIdSettings teamId={teamId} />
        </Row>
        <Row
          title="Voicemail Greeting"
          description="Record or upload voicemail to play for unanswered calls to your Noterra number."
        >
          <VoicemailSettings teamId={teamId} />
        </Row>
      </Stack>
    </SettingsSection>
  );
}

interface RowProps {
  title: string;
  description: string;
  children: ReactNode;
}

function Row({ title, description, children }: RowProps) {
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: { xs: '1fr', lg: '1fr 1fr' }, gap: 2 }}>
      <Box>
        <Typography component="h3" sx={{ fontWeight: 600 }}>
          {title}
        </Typography>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {description}
        </Typography>
      </Box>
      {children}
    </Box>
  );
}
