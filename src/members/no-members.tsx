import { Typography } from '@mui/material';

/** Text in place of a table without members. */
export const NoMembers = ({ searchQuery }: { searchQuery: string }) => (
  <Typography sx={{ p: 6, textAlign: 'center', color: 'text.secondary', overflowWrap: 'anywhere' }}>
    {searchQuery ? (
      `No team members found matching "${searchQuery}"`
    ) : (
      <>
        There are no team members to show.
        <br />
        Invite a team member to get started.
      </>
    )}
  </Typography>
);
