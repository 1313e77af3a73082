import { FormControlLabel, MenuItem, Typography } from '@mui/material';
import { ChoicesField } from '../ui/form/choices-field.tsx';
import { RHFSelect } from '../ui/form/rhf-select.tsx';
import { RHFSwitch } from '../ui/form/rhf-switch.tsx';
import { useStoredForm } from '../ui/form/stored-form.ts';
import { Loading } from '../ui/loading.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import {
  type FlagValues,
  type IntegrationFlag,
  type IntegrationIds,
  toFlagValues,
  useGetIntegrationFlags,
  useSaveFlags,
} from './integration-flags.ts';

/** Form for the settings of one integration, with `content` to stand in it. */
export function useConfigIntegration(ids: Partial<IntegrationIds>) {
  const { data: flags, isLoadingError, refetch } = useGetIntegrationFlags(ids);
  const { methods, beginSave, discard } = useStoredForm<FlagValues>({ values: toFlagValues(flags) });
  const { mutate, isPending } = useSaveFlags();
  const { teamId = '', integrationType = '' } = ids;
  const save = (values: FlagValues, onSuccess?: () => void) => {
    return mutate({ teamId, integrationType, flags, values }, { onSuccess, onSettled: beginSave(values) });
  };
  return {
    methods,
    discard,
    flags,
    save,
    isSaving: isPending,
    content: isLoadingError ? (
      <NotLoaded message="Failed to load the integration's settings" onRetry={refetch} />
    ) : (
      <FlagFields flags={flags} />
    ),
  };
}

function FlagFields({ flags }: { flags: IntegrationFlag[] | undefined }) {
  if (!flags) {
    return <Loading sx={{ p: 4 }} />;
  }
  return flags.map((flag) => <FlagField key={flag.key} flag={flag} />);
}

function FlagField({ flag }: { flag: IntegrationFlag }) {
  const { key, label, type, options = [] } = flag;
  if (type === 'boolean') {
    return <FormControlLabel control={<RHFSwitch name={key} />} label={label} />;
  }
  if (type === 'multi-select') {
    return <ChoicesField name={key} label={label} options={options} placeholder="Database Fields" />;
  }
  if (type !== 'select') return null;
  return (
    <RHFSelect name={key} label={label} placeholderOptions={{ label, options }}>
      {options.map(({ value, label: text, description }) => (
        <MenuItem key={value} value={value} sx={{ display: 'block', whiteSpace: 'normal' }}>
          {text}
          {description && (
            <Typography variant="body2" sx={{ color: 'text.secondary' }}>
              {description}
            </Typography>
          )}
        </MenuItem>
      ))}
    </RHFSelect>
  );
}
