import { Box, Table, TableBody, TableCell, TableHead, TableRow, Typography } from '@mui/material';
import { useParams } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { ReadOnlyTooltip } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { RowLink } from '../ui/tables/row-link.tsx';
import { INTEGRATION_CATEGORIES, toSlug } from './integration-catalog.ts';
import { IntegrationLogo } from './integration-logo.tsx';
import { IntegrationStatus } from './integration-status.tsx';
import type { OfferedIntegration } from './offered-integrations.ts';

const FROM_SM = { display: { xs: 'none', sm: 'table-cell' } };

const TABLE = {
  tableLayout: 'fixed',
  '& th': { py: 1, color: 'text.secondary', fontWeight: 600 },
  '& td': { py: 1.5 },
  // A phone has just the room for the longest name in one line.
  '& td, & th': { pl: { xs: 0, sm: 1, lg: 2 }, pr: { xs: 1, lg: 2 } },
  '& td:first-of-type, & th:first-of-type': { pl: { xs: 1, sm: 2, lg: 3 }, pr: { xs: 0, sm: 1, lg: 2 } },
  '& tbody tr': { position: 'relative', borderTop: 1, borderColor: 'divider' },
} as const;

interface Props {
  label: string;
  rows: OfferedIntegration[];
  /** Whether the member may only look at the list. */
  isReadOnly: boolean;
}

export function IntegrationsTable({ label, rows, isReadOnly }: Props) {
  const { teamId = '' } = useParams();
  if (rows.length === 0) {
    return (
      <Typography sx={{ p: 4, textAlign: 'center', color: 'text.secondary' }}>
        No results matching your search query. Please try a different search.
      </Typography>
    );
  }
  return (
    <Table aria-label={label} sx={TABLE}>
      <TableHead>
        <TableRow>
          <TableCell>Name</TableCell>
          <TableCell sx={{ ...FROM_SM, width: { sm: 120, lg: '28%' } }}>Type</TableCell>
          <TableCell align="right" sx={{ width: { xs: 172, sm: 184, lg: 216 } }}>
            Your Status
          </TableCell>
          <TableCell aria-label="Details" sx={{ width: { xs: 24, sm: 40, lg: 56 } }} />
        </TableRow>
      </TableHead>
      <TableBody>
        {rows.map((integration) => (
          <TableRow key={integration.name}>
            <NameCell teamId={teamId} integration={integration} isReadOnly={isReadOnly} />
            <TableCell sx={{ ...FROM_SM, color: 'text.secondary' }}>
              {INTEGRATION_CATEGORIES[integration.category].type}
            </TableCell>
            <TableCell align="right">
              <IntegrationStatus integration={integration} />
            </TableCell>
            <TableCell align="center" sx={{ '&&': { px: 0 } }}>
              <ReadOnlyTooltip readOnly={isReadOnly}>
                <AppIcon
                  icon="mdi:chevron-right"
                  sx={{ color: isReadOnly ? 'text.disabled' : 'grey.main' }}
                />
              </ReadOnlyTooltip>
            </TableCell>
          </TableRow>
        ))}
      </TableBody>
    </Table>
  );
}

interface NameCellProps {
  teamId: string;
  integration: OfferedIntegration;
  isReadOnly: boolean;
}

function NameCell({ teamId, integration: { name }, isReadOnly }: NameCellProps) {
  return (
    <TableCell>
      <span style={{ display: 'flex', alignItems: 'center', gap: 12, fontWeight: 600 }}>
        <Box component="span" sx={{ display: { xs: 'none', sm: 'block' } }}>
          <IntegrationLogo name={name} />
        </Box>
        {isReadOnly ? (
          name
        ) : (
          <RowLink
            to={appRoutes.settings.integration(teamId, toSlug(name))}
            state={{ integrationDisplayName: name }}
          >
            {name}
          </RowLink>
        )}
      </span>
    </TableCell>
  );
}
