import { Box, Fade, Stack, Switch, ToggleButton, ToggleButtonGroup, Typography } from '@mui/material';
import { useQuery } from '@tanstack/react-query';
import { type FocusEvent, useMemo, useState } from 'react';
import { useFormState, useWatch } from 'react-hook-form';
import { useParams } from 'react-router';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { useStoredForm } from '../ui/form/stored-form.ts';
import { Loading } from '../ui/loading.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { PanelHead } from '../ui/panel-head.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { joinChanges } from '../ui/typed-text/join-changes.ts';
import { useKeptForm } from '../ui/typed-text/kept-text.ts';
import { useUnsavedText } from '../ui/typed-text/use-unsaved-text.ts';
import {
  brandingQuery,
  type DocumentBrandingConfig,
  useEditDocumentBranding,
  useUpdateDocumentBrandingConfig,
} from './branding.ts';
import { BrandingElements } from './branding-elements.tsx';
import { completeBranding, toBranding } from './branding-form.ts';
import { BrandingLayout } from './branding-layout.tsx';
import { PreviewIframe } from './preview-iframe.tsx';
import { usePreview } from './use-preview.ts';

const FORM_ID = 'document-branding';

/** Settings for how the team's submittals look to its clients. */
export function DocumentBranding() {
  const { teamId = '' } = useParams();
  const { hasScope } = usePermissions();
  const readOnly = !hasScope('branding.edit_team');
  // No read in the background, which would replace what is being typed.
  const query = useQuery({
    ...brandingQuery(teamId),
    gcTime: 0,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });
  const { data: stored, isLoading, refetch } = query;
  const saved = useMemo(() => completeBranding(stored ?? null), [stored]);
  // It stays on the page when reading it again fails.
  const isLoaded = stored !== undefined;
  const isOn = stored?.isEnabled ?? false;
  const toggle = useUpdateDocumentBrandingConfig();
  const save = useEditDocumentBranding();

  const { methods, beginSave, discard } = useStoredForm<DocumentBrandingConfig>({ values: saved });
  const { isDirty } = useFormState({ control: methods.control });
  const isLocked = readOnly || !isOn;
  // What can't be saved doesn't hold the page.
  useUnsavedText(isDirty && !isLocked);
  useKeptForm(`branding ${teamId}`, isDirty, methods);
  const submit = (values: DocumentBrandingConfig) => {
    const edited = toBranding(values, saved);
    const settle = beginSave(edited);
    return save.mutate(
      { teamId, change: (now, refusal) => joinChanges(saved, edited, completeBranding(now), refusal) },
      { onSettled: settle },
    );
  };

  return (
    <>
      <PanelHead
        title="Branding"
        isSticky
        besideTitle={
          <ReadOnlyTooltip readOnly={readOnly}>
            <Switch
              checked={toggle.variables?.data.isEnabled ?? isOn}
              disabled={readOnly || !isLoaded}
              onChange={(_, isEnabled) => toggle.mutate({ teamId, data: { isEnabled } })}
              slotProps={{ input: { 'aria-label': 'Document branding' } }}
            />
          </ReadOnlyTooltip>
        }
      >
        <Stack direction="row" sx={{ gap: 1 }}>
          <ReadOnlyTooltip readOnly={readOnly}>
            <SteadyButton
              size="small"
              variant="outlined"
              color="grey"
              disabled={isLocked || save.isPending || !isDirty}
              onClick={discard}
            >
              Discard Changes
            </SteadyButton>
          </ReadOnlyTooltip>
          <ReadOnlyTooltip readOnly={readOnly}>
            <LoadingButton
              type="submit"
              form={FORM_ID}
              size="small"
              variant="contained"
              loading={save.isPending}
              disabled={isLocked || save.isPending}
            >
              Save
            </LoadingButton>
          </ReadOnlyTooltip>
        </Stack>
      </PanelHead>
      {query.isError && !isLoaded && (
        <NotLoaded message="The branding couldn't be loaded." onRetry={refetch} />
      )}
      {isLoading && <Loading sx={{ mt: 8 }} />}
      {isLoaded && (
        <Fade key={String(isOn)} in timeout={500}>
          <div>
            {isOn ? (
              <FormProvider id={FORM_ID} methods={methods} onSubmit={submit}>
                <Editor teamId={teamId} saved={saved} />
              </FormProvider>
            ) : (
              <Typography sx={{ py: 8, textAlign: 'center', color: 'text.secondary' }}>
                Please enable document branding using the toggle above to customize your branded document
                template.
              </Typography>
            )}
          </div>
        </Fade>
      )}
    </>
  );
}

/** Inputs beside a preview of the result. */
function Editor({ teamId, saved }: { teamId: string; saved: DocumentBrandingConfig }) {
  const [view, setView] = useState<'layout' | 'elements'>('layout');
  const values = useWatch<DocumentBrandingConfig>() as DocumentBrandingConfig;
  const branding = useMemo(() => toBranding(values, saved), [values, saved]);
  const preview = usePreview(teamId, branding);
  const [showsFooter, setShowsFooter] = useState(false);
  const follow = ({ target }: FocusEvent) => {
    const card = target.closest('section');
    if (card) setShowsFooter(card.ariaLabel === 'Footer');
  };
  return (
    <Box sx={{ display: 'grid', gap: 3, gridTemplateColumns: { sm: '5fr 7fr', md: '4.25fr 7.75fr' } }}>
      <Box sx={{ minWidth: 0 }} onFocus={follow}>
        <ToggleButtonGroup
          fullWidth
          exclusive
          size="small"
          value={view}
          onChange={(_, next) => next && setView(next)}
          sx={{ mb: 2 }}
        >
          <ToggleButton value="layout">Layout</ToggleButton>
          <ToggleButton value="elements">Elements</ToggleButton>
        </ToggleButtonGroup>
        {view === 'layout' ? <BrandingLayout /> : <BrandingElements />}
      </Box>
      <Box sx={{ minWidth: 0 }}>
        {preview.html ? (
          <PreviewIframe html={preview.html} showsFooter={showsFooter} />
        ) : preview.hasFailed ? (
          <NotLoaded message="The preview couldn't be loaded." onRetry={preview.retry} />
        ) : (
          <Loading size={24} sx={{ height: 60 }} />
        )}
      </Box>
    </Box>
  );
}
