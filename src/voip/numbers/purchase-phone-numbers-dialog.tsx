import {
  Box,
  Checkbox,
  CircularProgress,
  FormControl,
  FormControlLabel,
  InputLabel,
  MenuItem,
  Radio,
  RadioGroup,
  Select,
  Stack,
  Typography,
} from '@mui/material';
import { type ReactNode, useEffect, useId, useState } from 'react';
import { useAccountContext } from '../../core/account.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { SearchField } from '../../ui/filters/search-field.tsx';
import { getIllustration } from '../../ui/illustrations.ts';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { HighlightText } from './highlight-text.tsx';
import {
  type AvailablePhoneNumber,
  type PhoneNumberPurchaseResult,
  useGetAvailablePhoneNumbers,
  type usePurchasePhoneNumbers,
} from './phone-numbers.ts';
import {
  ALLOWED_COUNTRIES,
  type CountryCode,
  type NumberType,
  TYPE_LABELS,
  VoIPNumberTypeConfig,
} from './regions.ts';

const SEARCH_PAUSE_MS = 500;
const FEWEST_DIGITS = 2;

const withoutAsterisk = (search: string) => search.replace('*', '');
const isSearchable = (search: string) => !search || withoutAsterisk(search).length >= FEWEST_DIGITS;

export interface Claimed {
  region: CountryCode;
  results: PhoneNumberPurchaseResult[];
}

interface Props {
  teamId: string;
  /** The page's mutation: so the result of a slow claim is shown even after this dialog was closed. */
  claim: ReturnType<typeof usePurchasePhoneNumbers>;
  onClaimed: (claimed: Claimed) => void;
  onClose: () => void;
}

/** Dialog that searches the numbers on offer and claims the selected ones. */
export function PurchasePhoneNumbersDialog({ teamId, claim, onClaimed, onClose }: Props) {
  const ownRegion = useAccountContext().account?.prefs.defaultRegion?.code;
  const [region, setRegion] = useState<CountryCode>(
    ALLOWED_COUNTRIES.find(({ code }) => code === ownRegion)?.code ?? 'US',
  );
  const types = VoIPNumberTypeConfig[region];
  const [chosenType, setType] = useState<NumberType>(types[0]);
  const type = types.includes(chosenType) ? chosenType : types[0];
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set());
  const [search, setSearch] = useState('');
  const [appliedSearch, setAppliedSearch] = useState('');

  useEffect(() => {
    if (search === appliedSearch || !isSearchable(search)) return;
    const timer = setTimeout(() => {
      setAppliedSearch(search);
      setSelected(new Set());
    }, SEARCH_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [search, appliedSearch]);

  const offers = useGetAvailablePhoneNumbers({
    teamId,
    countryCode: region,
    type,
    contains: appliedSearch || undefined,
  });
  const regionLabel = useId();
  // Only selected numbers that are on show can be claimed. Those of the other type stay selected until it is shown again.
  const wanted = (offers.data ?? []).filter(({ phoneNumber }) => selected.has(phoneNumber));

  const toggle = (phoneNumber: string) => {
    const next = new Set(selected);
    if (!next.delete(phoneNumber)) next.add(phoneNumber);
    setSelected(next);
  };

  return (
    <DialogFrame
      title="Claim Numbers"
      submitLabel="Next"
      canSubmit={wanted.length > 0}
      onClose={onClose}
      onSubmit={() =>
        claim.mutate(
          {
            teamId,
            numbers: wanted.map(({ phoneNumber }) => phoneNumber),
            type,
            countryCode: wanted[0]!.countryCode,
          },
          { onSuccess: (results) => onClaimed({ region, results }) },
        )
      }
      aside={
        <Typography variant="body2">
          <b>{selected.size}</b> selected
          {offers.data &&
            selected.size > wanted.length &&
            ` (${selected.size - wanted.length} of the other type)`}
        </Typography>
      }
    >
      <Stack sx={{ gap: 2, pt: 1 }}>
        <FormControl>
          <InputLabel id={regionLabel}>Region</InputLabel>
          <Select
            labelId={regionLabel}
            value={region}
            onChange={({ target }) => {
              setRegion(target.value as CountryCode);
              setSelected(new Set());
            }}
          >
            {ALLOWED_COUNTRIES.map(({ code, name }) => (
              <MenuItem key={code} value={code}>
                {name}
              </MenuItem>
            ))}
          </Select>
        </FormControl>
        {types.length > 1 && (
          <RadioGroup
            row
            aria-label="Number type"
            value={type}
            onChange={(_, value) => setType(value as NumberType)}
          >
            {(['mobile', 'local'] as const).map((value) => (
              <FormControlLabel key={value} value={value} label={TYPE_LABELS[value]} control={<Radio />} />
            ))}
          </RadioGroup>
        )}
        <SearchField
          aria-label="search-numbers"
          placeholder="Search by preferred digits or area code"
          value={search}
          // The search needs no "Enter", which would claim the selected numbers.
          onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
          onChange={(text) => /^\*?\d*$/.test(text) && setSearch(text)}
          width={552}
        />
        <Box
          sx={{ height: 'clamp(240px, 100dvh - 500px, 520px)', overflowY: 'auto' }}
          aria-busy={offers.isPending}
        >
          {offers.isLoadingError && (
            <NotLoaded message="Failed to load phone numbers" onRetry={() => void offers.refetch()} />
          )}
          {offers.isPending && (
            <Centred>
              <CircularProgress aria-label="Loading" />
            </Centred>
          )}
          {offers.data?.length === 0 && <NoOffers />}
          {offers.data && offers.data.length > 0 && (
            <Offers
              offers={offers.data}
              selected={selected}
              onToggle={toggle}
              isDisabled={claim.isPending}
              highlight={withoutAsterisk(appliedSearch)}
            />
          )}
        </Box>
      </Stack>
    </DialogFrame>
  );
}

const Centred = ({ children }: { children: ReactNode }) => (
  <Stack
    sx={{
      height: '100%',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 2,
      textAlign: 'center',
      color: 'text.secondary',
    }}
  >
    {children}
  </Stack>
);

const NoOffers = () => (
  <Centred>
    <div>
      No numbers match your current selection or search.
      <br />
      Try a different region, number type or search to load available options.
    </div>
    <img src={getIllustration('empty-table')} alt="" width={80} />
  </Centred>
);

interface OffersProps {
  offers: AvailablePhoneNumber[];
  selected: ReadonlySet<string>;
  onToggle: (phoneNumber: string) => void;
  isDisabled: boolean;
  highlight: string;
}

const Offers = ({ offers, selected, onToggle, isDisabled, highlight }: OffersProps) => (
  <Box sx={{ display: 'grid', gridTemplateColumns: { xs: '1fr', sm: '1fr 1fr' }, gap: 1.5 }}>
    {offers.map(({ phoneNumber, friendlyName, location }) => (
      <FormControlLabel
        key={phoneNumber}
        disabled={isDisabled}
        control={<Checkbox checked={selected.has(phoneNumber)} onChange={() => onToggle(phoneNumber)} />}
        label={
          <>
            <Typography component="span" sx={{ fontWeight: 500 }}>
              <HighlightText text={friendlyName} highlight={highlight} />
            </Typography>
            <Typography
              variant="subtitle1"
              component="span"
              sx={{ display: 'block', color: 'text.secondary' }}
            >
              {location}
            </Typography>
          </>
        }
      />
    ))}
  </Box>
);
