import { Stack, Typography } from '@mui/material';
import { getIllustration } from '../ui/illustrations.ts';

/** Picture and text in place of an empty list. */
export function NoRecords() {
  return (
    <Stack sx={{ alignItems: 'center', gap: 2, p: 4, bgcolor: 'greyBase.98' }}>
      <img src={getIllustration('empty-table')} alt="" height={190} />
      <Typography sx={{ textAlign: 'center', color: 'text.secondary' }}>
        We couldn't find any records.
        <br />
        Try searching again, using different filters or wait for new person records to be created.
      </Typography>
    </Stack>
  );
}
