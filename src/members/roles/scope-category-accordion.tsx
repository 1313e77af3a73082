import { Accordion, AccordionDetails, AccordionSummary, Box, Stack, Typography } from '@mui/material';
import { useFormContext, useWatch } from 'react-hook-form';
import type { ScopeCategory, ScopeDefinition } from '../../core/scope-catalogue.ts';
import { getImpliedScopes, getImplyingActions, parseScope } from '../../core/scopes.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { RHFSwitch } from '../../ui/form/rhf-switch.tsx';
import { type ScopeRecord, scopeRecordToArray } from './scope-record.ts';

interface Props {
  category: ScopeCategory;
  defaultExpanded?: boolean;
  disabled?: boolean;
}

/** Switches for the rights of one category. */
export function ScopeCategoryAccordion({ category, defaultExpanded = false, disabled = false }: Props) {
  const { label, description, scopes } = category;
  return (
    <Accordion defaultExpanded={defaultExpanded} disableGutters>
      <AccordionSummary expandIcon={<AppIcon icon="mdi:menu-down" fontSize="large" />}>
        <Box component="span" sx={{ py: 1.5, textAlign: 'left' }}>
          <Typography variant="h4" component="span" sx={{ display: 'block' }}>
            {label}
          </Typography>
          <Typography variant="body2" component="span" color="textSecondary">
            {description}
          </Typography>
        </Box>
      </AccordionSummary>
      <AccordionDetails sx={{ px: 3, py: 1 }}>
        {scopes.map((scopeDef) => (
          <ScopeRow key={scopeDef.scope} scopeDef={scopeDef} categoryScopes={scopes} disabled={disabled} />
        ))}
      </AccordionDetails>
    </Accordion>
  );
}

interface ScopeRowProps {
  scopeDef: ScopeDefinition;
  categoryScopes: readonly ScopeDefinition[];
  disabled: boolean;
}

/**
 * Switch for one right. It also turns on the rights that this one implies, and is locked while a stronger
 * right is on.
 */
function ScopeRow({ scopeDef: { scope, label }, categoryScopes, disabled }: ScopeRowProps) {
  const { setValue } = useFormContext();
  const granted: string[] = scopeRecordToArray(
    useWatch<{ scopes: ScopeRecord }>({ name: 'scopes' }) as ScopeRecord,
  );
  const { resource, action } = parseScope(scope)!;
  const implying = getImplyingActions(action).map((stronger) => `${resource}.${stronger}`);
  const lock = categoryScopes.find(
    (other) => implying.includes(other.scope) && granted.includes(other.scope),
  );

  const takeAlong = (isOn: boolean) => {
    if (!isOn) return;
    const implied = getImpliedScopes(scope);
    for (const other of categoryScopes) {
      if (implied.includes(other.scope)) setValue(`scopes.${other.scope}`, true);
    }
  };
  return (
    <Stack
      direction="row"
      title={lock && `Included in "${lock.label}"`}
      sx={{ alignItems: 'center', justifyContent: 'space-between', gap: 2, py: 0.75 }}
    >
      <Typography variant="body2">{label}</Typography>
      <RHFSwitch
        name={`scopes.${scope}`}
        aria-label={label}
        disabled={disabled || lock !== undefined}
        onChange={(_, isOn) => takeAlong(isOn)}
      />
    </Stack>
  );
}
