import { yupResolver } from '@hookform/resolvers/yup';
import { MenuItem, Typography } from '@mui/material';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { string } from 'yup';
import { useChange } from '../../core/change.ts';
import { usePermissions } from '../../core/permissions.tsx';
import type { Account, Region } from '../../core/records.ts';
import { callerIdKeys, type NewCallerId, registerCallerId } from '../../telephony/caller-ids.ts';
import { NewNumberFields, OutboundNumberSchema } from '../../telephony/new-number-fields.tsx';
import { useAlertContext } from '../../ui/alerts.tsx';
import { FormProvider } from '../../ui/form/form-provider.tsx';
import { RHFCheckbox } from '../../ui/form/rhf-checkbox.tsx';
import { RHFSelect } from '../../ui/form/rhf-select.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { useGetCurrentSession } from '../account-sessions.ts';
import { setDefaultAccountRegion, useRegions } from '../regions.ts';
import { OnboardingStepSkeleton, SkipButton, StepCard, type StepProps } from './step-card.tsx';
import { VerificationCall } from './verification-call.tsx';

const RegionAndPhoneNumberSchema = OutboundNumberSchema.shape({
  code: string().defined().required('Region is required'),
});
const RegionSchema = RegionAndPhoneNumberSchema.shape({ phoneNumber: string().defined() });

/** The region chosen before or, for a first choice, the country from which the member signed in. */
function suggestRegion({ prefs }: Account, regions: Region[], sessionCountry?: string): string {
  const own = prefs.defaultRegion?.code ?? '';
  const isHere = !prefs.onboardingRegionSet && regions.some(({ code }) => code === sessionCountry);
  return (isHere && sessionCountry) || own;
}

interface Props extends StepProps {
  title: string;
  account: Account;
  teamId: string;
}

/**
 * The step that sets the member's region and, where the role allows it, registers a phone number to call from. A
 * verification call proves that the number is theirs.
 */
export function RegionPhoneNumber({ title, account, teamId, completeStep, skipStep }: Props) {
  const { data: regions, isLoadingError, refetch } = useRegions(account.$id);
  const session = useGetCurrentSession();
  const { showAlert } = useAlertContext();
  const mayAddNumber = usePermissions().hasScope('settings:member.edit');
  const [code, setCode] = useState<string>();
  const { mutate, isPending } = useChange(
    async ({ region, ...number }: NewCallerId & { region?: string }) => {
      if (region) await setDefaultAccountRegion({ code: region });
      return mayAddNumber ? registerCallerId(number) : undefined;
    },
    { refresh: callerIdKeys },
  );
  const [number, setNumber] = useState<NewCallerId>();

  const placeCall = (callerId: NewCallerId, region?: string) =>
    mutate(
      { ...callerId, region },
      {
        onSuccess: (registration) => {
          const { verificationCode, message } = registration ?? {};
          if (verificationCode) {
            setNumber(callerId);
            return setCode(verificationCode);
          }
          if (message) showAlert(message, 'info');
          completeStep();
        },
      },
    );

  if (number) {
    return (
      <VerificationCall
        teamId={teamId}
        code={code}
        isCalling={isPending}
        onCallAgain={() => {
          setCode(undefined);
          placeCall(number);
        }}
        completeStep={completeStep}
        skipStep={skipStep}
      />
    );
  }
  if (isLoadingError) {
    return (
      <StepCard title={title} actions={<SkipButton onClick={skipStep} />}>
        <NotLoaded message="The regions couldn't be loaded." onRetry={refetch} />
      </StepCard>
    );
  }
  if (!regions || session.isPending) return <OnboardingStepSkeleton />;
  return (
    <RegionForm
      title={title}
      withNumber={mayAddNumber}
      regions={regions}
      region={suggestRegion(account, regions, session.data?.countryCode)}
      isCalling={isPending}
      onSubmit={({ region, ...callerId }) => placeCall({ ...callerId, teamId }, region)}
      skipStep={skipStep}
    />
  );
}

interface FormProps extends Pick<StepProps, 'skipStep'> {
  title: string;
  withNumber: boolean;
  regions: Region[];
  /** Code of the region that is selected at first. */
  region: string;
  isCalling: boolean;
  onSubmit: (values: Omit<NewCallerId, 'teamId'> & { region: string }) => unknown;
}

function RegionForm({ title, withNumber, regions, region, isCalling, onSubmit, skipStep }: FormProps) {
  const { isOwner } = usePermissions();
  const methods = useForm({
    resolver: yupResolver(withNumber ? RegionAndPhoneNumberSchema : RegionSchema),
    defaultValues: { code: region, phoneNumber: '', extension: '', teamScope: false },
  });
  return (
    <FormProvider
      methods={methods}
      onSubmit={({ code, teamScope, ...number }) =>
        onSubmit({ ...number, region: code, scope: isOwner && teamScope ? 'team' : 'account' })
      }
      style={{ display: 'contents' }}
    >
      <StepCard
        title={title}
        description={
          withNumber && (
            <Typography>
              Set your region and add a phone number to use as your caller ID when making outbound calls
              through Noterra.
            </Typography>
          )
        }
        actions={
          <>
            <LoadingButton type="submit" variant="contained" fullWidth loading={isCalling}>
              {withNumber ? 'Verify by Call' : 'Next'}
            </LoadingButton>
            <SkipButton onClick={skipStep} />
          </>
        }
      >
        <div>
          <RHFSelect name="code" label="Region" onChange={() => methods.setValue('phoneNumber', '')}>
            {regions.map(({ code, name }) => (
              <MenuItem key={code} value={code}>
                {name}
              </MenuItem>
            ))}
          </RHFSelect>
          <Typography variant="caption" component="p" sx={{ color: 'text.secondary' }}>
            {withNumber && 'Select the region you will be calling from. '}
            This affects number formatting and other regional settings on Noterra.
          </Typography>
        </div>
        {withNumber && (
          <div>
            <NewNumberFields
              isOneBox
              label="Phone Number"
              defaultCountry={methods.watch('code') || undefined}
              onlyCountries={regions.map(({ code }) => code)}
            />
            <Typography variant="caption" component="p" sx={{ color: 'text.secondary' }}>
              You will receive a call to verify this number. Standard call rates may apply.
            </Typography>
          </div>
        )}
        {isOwner && (
          <div>
            <RHFCheckbox name="teamScope" label="Use this number across your team." />
            <Typography variant="caption" component="p" sx={{ color: 'text.secondary' }}>
              If enabled, others on your team can use this number too. No extra verification needed.
            </Typography>
          </div>
        )}
      </StepCard>
    </FormProvider>
  );
}
