import { MenuItem, Stack } from '@mui/material';
import { useForm } from 'react-hook-form';
import { useAlertContext } from '../../ui/alerts.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { RHFSelect } from '../../ui/form/rhf-select.tsx';
import { type ComplianceInquiry, type NewBundle, useInitializeBundle } from './regulatory-bundles.ts';

const REGIONS = [
  { value: 'AU', label: 'Australia' },
  { value: 'FR', label: 'France' },
  { value: 'DE', label: 'Germany' },
  { value: 'IE', label: 'Ireland' },
  { value: 'NL', label: 'Netherlands' },
  { value: 'NZ', label: 'New Zealand' },
  { value: 'GB', label: 'United Kingdom' },
];

/** Regions without bundles for mobile numbers. */
const disableMobileOptionCountryList = ['NZ'];

interface Props {
  teamId: string;
  /** Called with the provider's form to fill in, or without one when none is needed. */
  onStarted: (inquiry?: ComplianceInquiry) => void;
  onClose: () => void;
}

/** Asks for the region and the types of a new bundle, and starts it. */
export function CollectRegulatoryInformationDialog({ teamId, onStarted, onClose }: Props) {
  const { showAlert } = useAlertContext();
  const start = useInitializeBundle();
  const methods = useForm<NewBundle>({
    defaultValues: {
      countryCode: '',
      phoneNumberType: 'mobile',
      complianceRegulationEndUserType: 'business',
    },
  });
  const hasMobile = !disableMobileOptionCountryList.includes(methods.watch('countryCode'));
  return (
    <DialogFrame
      title="Create a New Regulatory Bundle"
      width={492}
      submitLabel="Next"
      methods={methods}
      keptAs={`new bundle ${teamId}`}
      onClose={onClose}
      onSubmit={(values) =>
        start.mutate(
          { teamId, ...values },
          {
            onSuccess: ({ status, inquiry }) => {
              if (status === 204) showAlert('A bundle is not required for this configuration.', 'warning');
              onStarted(inquiry);
            },
          },
        )
      }
    >
      <Stack sx={{ gap: 3, pt: 1 }}>
        <RHFSelect
          name="countryCode"
          label="Region"
          placeholderOptions={{ label: 'Select region', options: REGIONS }}
          onChange={({ target }) => {
            if (disableMobileOptionCountryList.includes(target.value as string)) {
              methods.setValue('phoneNumberType', 'local');
            }
          }}
        >
          {REGIONS.map(({ value, label }) => (
            <MenuItem key={value} value={value}>
              {label}
            </MenuItem>
          ))}
        </RHFSelect>
        <RHFSelect name="phoneNumberType" label="Type" placeholder="Select type">
          <MenuItem value="mobile" disabled={!hasMobile}>
            Mobile
          </MenuItem>
          <MenuItem value="local">Local</MenuItem>
        </RHFSelect>
        <RHFSelect
          name="complianceRegulationEndUserType"
          label="Registering for a Business or Personal"
          placeholder="Select user type"
        >
          <MenuItem value="business">Business</MenuItem>
          <MenuItem value="individual">Individual</MenuItem>
        </RHFSelect>
      </Stack>
    </DialogFrame>
  );
}
