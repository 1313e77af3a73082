import Typography from '@mui/material/Typography';
import { Link } from 'react-router';

/** Leads to the start page. */
export function Logo() {
  return (
    <Typography
      component={Link}
      to="/app"
      variant="h1"
      sx={{ color: 'primary.darkest', textDecoration: 'none' }}
    >
      Noterra
    </Typography>
  );
}
