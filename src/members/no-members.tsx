import { Typography } from '@mui/material';

/** Stands in for a table that has nobody to show. */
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
