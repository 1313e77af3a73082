import { Button, Divider, Stack, Typography } from '@mui/material';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { formatPhoneNumber } from '../../ui/phone-numbers.ts';
import type { PhoneNumberPurchaseResult } from './phone-numbers.ts';
import { ALLOWED_COUNTRIES } from './regions.ts';

/** The numbers that couldn't be claimed, grouped by reason. */
export function groupFailures(
  results: readonly PhoneNumberPurchaseResult[],
): [reason: string, numbers: string[]][] {
  const groups = new Map<string, string[]>();
  for (const { phoneNumber, status, errorMessage = 'Unknown error' } of results) {
    if (status === 'error') groups.set(errorMessage, [...(groups.get(errorMessage) ?? []), phoneNumber]);
  }
  return [...groups];
}

interface Props {
  results: PhoneNumberPurchaseResult[];
  /** Code of the region in which the numbers were claimed. */
  selectedCountry: string;
  onClose: () => void;
  onAddBundle: () => void;
}

/** Tells how many numbers were claimed, and why the others were not. */
export function NumberPurchaseSummaryDialog({ results, selectedCountry, onClose, onAddBundle }: Props) {
  const count = (wanted: string) => results.filter(({ status }) => status === wanted).length;
  const failed = count('error');
  return (
    <DialogFrame
      title="Summary"
      width={650}
      onClose={onClose}
      actions={
        <Button fullWidth variant="contained" onClick={onClose}>
          Confirm
        </Button>
      }
    >
      {failed > 0 && (
        <>
          <Typography variant="h4" component="h3">
            {failed === 1 ? 'One number failed' : `${failed} numbers failed`}
          </Typography>
          {groupFailures(results).map(([reason, numbers]) => (
            <Typography key={reason} sx={{ mt: 1 }}>
              {numbers.map(formatPhoneNumber).join(', ')} {numbers.length === 1 ? 'was' : 'were'} skipped due
              to {reason}
            </Typography>
          ))}
          <Divider sx={{ my: 2 }} />
          <Button size="small" sx={{ ml: -1.5 }} onClick={onAddBundle}>
            Add a Regulatory Bundle
          </Button>
        </>
      )}
      <Typography variant="h4" component="h3" sx={{ mt: failed > 0 ? 2 : 0 }}>
        {ALLOWED_COUNTRIES.find(({ code }) => code === selectedCountry)?.name ?? 'Selected Region'}
      </Typography>
      <Stack direction="row" sx={{ gap: 6, mt: 1 }}>
        <Figure label="Purchased" value={count('success')} />
        <Figure label="Failed" value={failed} />
      </Stack>
    </DialogFrame>
  );
}

const Figure = ({ label, value }: { label: string; value: number }) => (
  <div>
    <Typography color="textSecondary">{label}</Typography>
    <Typography variant="h1" component="p">
      {value}
    </Typography>
  </div>
);
