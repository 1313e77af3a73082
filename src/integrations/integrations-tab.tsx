import {
  Accordion,
  AccordionDetails,
  AccordionSummary,
  Button,
  Skeleton,
  Stack,
  Typography,
} from '@mui/material';
import { useEffect, useRef, useState } from 'react';
import { useLocation, useParams } from 'react-router';
import { PERMISSION_TOOLTIP, usePermissions } from '../core/permissions.tsx';
import { SearchField } from '../ui/filters/search-field.tsx';
import { type SortOrder, SortOrderFilterPill } from '../ui/filters/sort-order-filter-pill.tsx';
import { scrollBehavior } from '../ui/less-motion.ts';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { PanelHead } from '../ui/panel-head.tsx';
import { useSessionStorage } from '../ui/session-storage.ts';
import { TabSet } from '../ui/tab-set.tsx';
import { containsText } from '../ui/text.ts';
import { INTEGRATION_CATEGORIES, type IntegrationCategory } from './integration-catalog.ts';
import { IntegrationsTable } from './integrations-table.tsx';
import { type OfferedIntegration, offeredIntegrations } from './offered-integrations.ts';
import { RequestIntegrationDialog } from './request-integration-dialog.tsx';
import { useWatchedIntegrations } from './team-integrations.ts';

const FOR_YOU = 0;
const ALL = 1;

/** Settings tab with the integrations that the team has connected, and all that it could. */
export function IntegrationsTab() {
  const { teamId = '' } = useParams();
  const { data, isLoadingError, refetch } = useWatchedIntegrations(teamId);
  const [isRequesting, setIsRequesting] = useState(false);
  return (
    <>
      <PanelHead title="Integrations">
        <Button
          variant="contained"
          size="small"
          onClick={() => setIsRequesting(true)}
          sx={{ textTransform: 'none' }}
        >
          Request an Integration
        </Button>
      </PanelHead>
      {isLoadingError && <NotLoaded message="The integrations couldn't be loaded." onRetry={refetch} />}
      {!data && !isLoadingError && <Placeholder />}
      {data && <Integrations integrations={offeredIntegrations(data)} />}
      {isRequesting && <RequestIntegrationDialog onClose={() => setIsRequesting(false)} />}
    </>
  );
}

const Placeholder = () => (
  <Stack aria-busy sx={{ gap: 2 }}>
    {Array.from({ length: 8 }, (_, index) => (
      <Skeleton key={index} variant="rounded" height={48} animation={false} />
    ))}
  </Stack>
);

const isKnown = ({ states }: OfferedIntegration) => states.some(({ $id, connected }) => connected || $id);

function Integrations({ integrations }: { integrations: OfferedIntegration[] }) {
  const { hasScope } = usePermissions();
  const isReadOnly = !hasScope('integrations.edit') && !hasScope('integrations.edit_team');
  const [hint, setHint] = useState('');
  const [order, setOrder] = useState<SortOrder>('asc');
  const [tab, setTab] = useSessionStorage('integrations-tab', FOR_YOU);
  const target: unknown = useLocation().state?.scrollTo;
  // A link to a section opens the tab that has it, whatever was open before.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each arrival
  useEffect(() => {
    if (target) setTab(ALL);
  }, [target]);

  const direction = order === 'asc' ? 1 : -1;
  const rows = integrations
    .filter(({ name }) => containsText(name, hint))
    .toSorted((a, b) => direction * a.name.localeCompare(b.name));

  const tabs = [
    {
      index: FOR_YOU,
      label: 'For You',
      content: integrations.some(isKnown) ? (
        <IntegrationsTable label="For You" rows={rows.filter(isKnown)} isReadOnly={isReadOnly} />
      ) : (
        <Typography sx={{ p: 4, textAlign: 'center', color: 'text.secondary' }}>
          You have no integrations connected.
        </Typography>
      ),
    },
    {
      index: ALL,
      label: 'All Integrations',
      content: (
        <Stack sx={{ gap: 2 }}>
          {(Object.keys(INTEGRATION_CATEGORIES) as IntegrationCategory[]).map((category) => (
            <Section
              key={category}
              category={category}
              rows={rows.filter((row) => row.category === category)}
              isReadOnly={isReadOnly}
              isTarget={target === 'communications' && category === 'communication'}
            />
          ))}
        </Stack>
      ),
    },
  ];
  return (
    <>
      {isReadOnly && (
        <Typography variant="body2" sx={{ mb: 2, color: 'text.secondary' }}>
          {PERMISSION_TOOLTIP}
        </Typography>
      )}
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1, mb: 1 }}>
        <SearchField
          aria-label="Search for an integration"
          placeholder="Search for an integration"
          value={hint}
          onChange={setHint}
          width={280}
        />
        <SortOrderFilterPill filterValue={order} setFilterValue={setOrder} />
      </Stack>
      <TabSet id="integrations" label="integrations-tabs" tabs={tabs} selected={tab} onSelect={setTab} />
    </>
  );
}

interface SectionProps {
  category: IntegrationCategory;
  rows: OfferedIntegration[];
  isReadOnly: boolean;
  /** Whether a link from another page leads to this section. */
  isTarget: boolean;
}

function Section({ category, rows, isReadOnly, isTarget }: SectionProps) {
  const { title } = INTEGRATION_CATEGORIES[category];
  const element = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!isTarget) return;
    // Waits until the page itself has gone to its top.
    const frame = requestAnimationFrame(() =>
      element.current?.scrollIntoView({ behavior: scrollBehavior(), block: 'center' }),
    );
    return () => cancelAnimationFrame(frame);
  }, [isTarget]);
  return (
    <Accordion ref={element}>
      <AccordionSummary>
        <Typography variant="h4" component="span">
          {title}
        </Typography>
      </AccordionSummary>
      <AccordionDetails>
        <IntegrationsTable label={title} rows={rows} isReadOnly={isReadOnly} />
      </AccordionDetails>
    </Accordion>
  );
}
