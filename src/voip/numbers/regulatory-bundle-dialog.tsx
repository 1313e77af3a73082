import { Box, Button, Chip, type ChipProps, Skeleton, Stack, Typography } from '@mui/material';
import { styled } from '@mui/material/styles';
import { knowldgeHubUrls } from '../../core/help-center.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { getIllustration } from '../../ui/illustrations.ts';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import {
  type ComplianceInquiry,
  isUnderReview,
  type RegulatoryBundle,
  useGetRegulatoryBundle,
  useResumeRegulatoryBundle,
} from './regulatory-bundles.ts';

/** List with four columns; on a phone each row has two lines. */
const Rows = styled('ul')(({ theme }) => ({
  listStyle: 'none',
  margin: 0,
  padding: 0,
  minHeight: 340,
  '& li': {
    display: 'grid',
    gridTemplateColumns: '32fr 28fr 20fr 20fr',
    gap: theme.spacing(0.5, 2),
    alignItems: 'center',
    minHeight: 68,
    padding: theme.spacing(1, 0),
    borderBottom: `1px solid ${theme.palette.divider}`,
    overflowWrap: 'anywhere',
    [theme.breakpoints.down('sm')]: { gridTemplateColumns: '1fr auto' },
  },
  '& li > :last-child': { justifySelf: 'end' },
  '& .capitalized': { textTransform: 'capitalize' },
}));

const STATES: Record<RegulatoryBundle['status'], { label: string; color: ChipProps['color'] }> = {
  draft: { label: 'Draft', color: 'default' },
  'twilio-rejected': { label: 'Rejected', color: 'error' },
  'pending-review': { label: 'Pending', color: 'warning' },
  'in-review': { label: 'Pending', color: 'warning' },
  'twilio-approved': { label: 'Approved', color: 'success' },
  'provisionally-approved': { label: 'Provisionally Approved', color: 'success' },
};

const isResumable = ({ status }: RegulatoryBundle) =>
  ['draft', 'twilio-rejected'].includes(status.toLowerCase());

interface Props {
  teamId: string;
  onClose: () => void;
  onAdd: () => void;
  onResume: (inquiry: ComplianceInquiry) => void;
}

/** The team's regulatory bundles, with their state and a button to continue unfinished ones. */
export function RegulatoryBundleDialog({ teamId, onClose, onAdd, onResume }: Props) {
  const bundles = useGetRegulatoryBundle(teamId, { isFollowed: true });
  const resume = useResumeRegulatoryBundle();
  const rows = bundles.data ?? [];
  return (
    <DialogFrame
      title="Regulatory Bundles"
      width={900}
      dividers
      onClose={onClose}
      isPending={resume.isPending}
      actions={
        <>
          <Button
            size="small"
            sx={{ ml: -1.5, mr: 'auto' }}
            disabled={resume.isPending}
            startIcon={<AppIcon icon="mdi:plus" />}
            onClick={onAdd}
          >
            Add Regulatory Bundle
          </Button>
          <Button size="small" variant="outlined" color="grey" disabled={resume.isPending} onClick={onClose}>
            Close
          </Button>
        </>
      }
    >
      {bundles.isLoadingError ? (
        <NotLoaded message="The bundles couldn't be loaded." onRetry={() => void bundles.refetch()} />
      ) : (
        <Rows aria-label="Regulatory Bundles" aria-busy={bundles.isPending}>
          {bundles.isPending && Array.from({ length: 5 }, (_, index) => <PlaceholderRow key={index} />)}
          {rows.map((bundle) => (
            <RegulatoryBundleRow
              key={bundle.sid}
              bundle={bundle}
              resumingSid={resume.variables?.sid}
              onResume={() =>
                resume.mutate(
                  { teamId, sid: bundle.sid },
                  { onSuccess: (inquiry) => inquiry && onResume(inquiry) },
                )
              }
            />
          ))}
          {bundles.data?.length === 0 && <NoBundles />}
        </Rows>
      )}
    </DialogFrame>
  );
}

const PlaceholderRow = () => (
  <li aria-hidden>
    <Skeleton width="80%" />
    <Skeleton width="60%" />
    <Skeleton variant="rounded" width={72} height={24} />
    <Skeleton variant="rounded" width={72} height={30} />
  </li>
);

const NoBundles = () => (
  <Stack component="li" sx={{ display: 'flex !important', justifyContent: 'center', minHeight: 340 }}>
    <Typography color="textSecondary">You have not added a regulatory bundle, yet.</Typography>
    <img src={getIllustration('empty-table')} alt="" width={80} />
  </Stack>
);

interface RowProps {
  bundle: RegulatoryBundle;
  /** The bundle whose form is being opened. */
  resumingSid: string | undefined;
  onResume: () => void;
}

function RegulatoryBundleRow({ bundle, resumingSid, onResume }: RowProps) {
  const { sid, friendlyName, status } = bundle;
  const [region, kind = ''] = friendlyName.split('-').map((text) => text.trim());
  const { label, color } = STATES[status] ?? { label: status, color: 'default' };
  const isOtherResumed = resumingSid !== undefined && resumingSid !== sid;
  return (
    <Box component="li" sx={{ opacity: isOtherResumed ? 0.7 : 1 }}>
      <div>
        <Typography sx={{ fontWeight: 600 }}>{region}</Typography>
        <Typography variant="subtitle1" component="div" color="textSecondary">
          {sid}
        </Typography>
      </div>
      <div className="capitalized">{kind}</div>
      <div>
        <Chip size="small" variant="outlined" color={color} label={label} className="capitalized" />
      </div>
      <div>
        {isResumable(bundle) && (
          <LoadingButton
            size="small"
            color="grey"
            loading={resumingSid === sid}
            disabled={isOtherResumed}
            onClick={onResume}
          >
            Resume
          </LoadingButton>
        )}
        {isUnderReview(bundle) && knowldgeHubUrls.knowledgeHub && (
          <Button
            size="small"
            color="grey"
            component="a"
            href={knowldgeHubUrls.knowledgeHub}
            target="_blank"
            rel="noreferrer"
            disabled={resumingSid !== undefined}
            sx={{ whiteSpace: 'nowrap' }}
            endIcon={<AppIcon icon="mdi:open-in-new" />}
          >
            Contact Support
          </Button>
        )}
      </div>
    </Box>
  );
}
