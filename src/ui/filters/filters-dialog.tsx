import { Box, Button, Dialog, Popover, Stack, Typography } from '@mui/material';
import { type ReactNode, useState } from 'react';
import { type DefaultValues, type FieldValues, useForm } from 'react-hook-form';
import { AppIcon } from '../app-icon.tsx';
import { CloseButton } from '../close-button.tsx';
import { FormProvider } from '../form/form-provider.tsx';
import { useResponsive } from '../use-responsive.ts';

interface FormProps<Filters extends FieldValues> {
  filters: Filters;
  /** The filters after "Clear Filters". */
  initialFilters: Filters;
  setFilters: (filters: Filters) => void;
  onResetFilters?: () => void;
  onResetPage?: () => void;
  /** The fields, bound to the filters by name. */
  children: ReactNode;
}

interface Props<Filters extends FieldValues> extends FormProps<Filters> {
  id: string;
}

/** Button that opens a form with the filters; in a narrow window the form takes the whole of it. */
export function FiltersDialog<Filters extends FieldValues>({ id, ...form }: Props<Filters>) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const isWide = useResponsive('up', 'sm');
  const close = () => setAnchor(null);
  return (
    <>
      <Button
        variant="outlined"
        color="grey"
        aria-haspopup="dialog"
        aria-expanded={anchor !== null}
        onClick={(event) => setAnchor(event.currentTarget)}
        endIcon={<AppIcon icon="mdi:arrow-drop-down" />}
      >
        Filters
      </Button>
      {isWide ? (
        <Popover
          id={id}
          open={anchor !== null}
          anchorEl={anchor}
          onClose={close}
          anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
          slotProps={{ paper: { role: 'dialog', 'aria-label': 'Filters', sx: { width: 550 } } }}
        >
          <FiltersForm {...form} onClose={close} />
        </Popover>
      ) : (
        <FiltersFullDialog {...form} open={anchor !== null} onClose={close} />
      )}
    </>
  );
}

interface DialogProps {
  open: boolean;
  onClose: () => void;
}

/** The same form as a dialog, opened by the caller. */
export function FiltersFullDialog<Filters extends FieldValues>({
  open,
  onClose,
  ...form
}: FormProps<Filters> & DialogProps) {
  return (
    <FullWindowDialog open={open} onClose={onClose}>
      <FiltersForm {...form} onClose={onClose} />
    </FullWindowDialog>
  );
}

/** Dialog that fills a narrow window. Its content begins with `FiltersHead`. */
export function FullWindowDialog({ open, onClose, children }: DialogProps & { children: ReactNode }) {
  return (
    <Dialog
      open={open}
      onClose={onClose}
      fullWidth
      maxWidth={false}
      sx={{ '& .MuiDialog-container': { alignItems: 'flex-start' } }}
      slotProps={{
        paper: {
          'aria-label': 'Filters',
          sx: { m: 0, width: '100%', maxWidth: '100%', height: '100%', maxHeight: 932, borderRadius: 0 },
        },
      }}
    >
      {children}
    </Dialog>
  );
}

/** The form. It is mounted only while it is open, so that it starts from the current filters. */
function FiltersForm<Filters extends FieldValues>({
  filters,
  initialFilters,
  setFilters,
  onResetFilters,
  onResetPage,
  onClose,
  children,
}: FormProps<Filters> & { onClose: () => void }) {
  const methods = useForm<Filters>({ defaultValues: filters as DefaultValues<Filters>, values: filters });

  const apply = (chosen: Filters) => {
    setFilters(chosen);
    onResetPage?.();
    onClose();
  };
  const clear = () => {
    methods.reset(initialFilters);
    onResetFilters?.();
    onClose();
  };

  return (
    <FormProvider
      methods={methods}
      onSubmit={apply}
      style={{ display: 'flex', flexDirection: 'column', height: '100%', minHeight: 0 }}
    >
      <FiltersHead onClose={onClose} />
      <Stack sx={{ gap: 2, p: 2, flexGrow: 1, overflowY: 'auto' }}>{children}</Stack>
      <Box sx={{ display: 'flex', gap: 1, p: 2, borderTop: 1, borderColor: 'divider' }}>
        <Button fullWidth size="small" variant="outlined" color="error" onClick={clear}>
          Clear Filters
        </Button>
        <Button fullWidth size="small" variant="contained" type="submit">
          Apply All
        </Button>
      </Box>
    </FormProvider>
  );
}

/** Field of the form with its label. */
export function FilterField({ label, children }: { label: string; children: ReactNode }) {
  return (
    <Box>
      <Typography variant="body2" sx={{ fontWeight: 600, mb: 0.5 }}>
        {label}
      </Typography>
      {children}
    </Box>
  );
}

export function FiltersHead({ onClose }: { onClose: () => void }) {
  return (
    <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', p: 2, pb: 0 }}>
      <Typography variant="h3" component="h2">
        Filters
      </Typography>
      <CloseButton onClick={onClose} />
    </Stack>
  );
}
