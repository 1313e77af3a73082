/*
 * Puts together the page of the member's calls in the selected team: it reads the log, looks up
 * the other parties' names and filters the rows in the browser before the table gets them.
 * CallLogs holds the search text and the call type, which the filter controls hand up through
 * callbacks. createData runs twice for a call, first without names to learn which person to ask
 * for, then with the names that came back. Beside this, a subscription to the window's calls has
 * the log read again after one ends.
 */
import {
  Alert,
  Card,
  InputAdornment,
  InputBase,
  Link,
  Menu,
  MenuItem,
  Stack,
  Typography,
} from '@mui/material';
import { keepPreviousData, useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { Link as RouterLink } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { Page } from '../core/page.tsx';
import { usePermissions } from '../core/permissions.tsx';
import { useTeamStore } from '../core/selected-team.ts';
import { usePersons } from '../people/persons.ts';
import { useCallerId } from '../telephony/caller-ids.ts';
import { useCalls } from '../telephony/calls.ts';
import { type PhoneCallLog, phoneCallLogsKey, usePhoneCallLogs } from '../telephony/phone-call-logs.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { FilterItemPill } from '../ui/filters/filter-item-pill.tsx';
import { CallLogsTable } from './call-logs-table.tsx';
import { CALL_TYPE_OPTIONS, createData, filterCalls } from './call-types.ts';
import { Dialer } from './dialer.tsx';

/** Time after a call's end in which the service logs it. */
const LOGGED_AFTER_MS = 2000;

/** Reads the log again after each call of this window. */
function useFreshLog(): void {
  const queryClient = useQueryClient();
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const unsubscribe = useCalls.subscribe((calls, before) => {
      // Only a shorter list means that a call has ended: going from 2 calls to 1 passes, while a
      // new call or a change within one returns here.
      if (calls.length >= before.length) return;
      // Another end within the pause starts it anew, so that one read covers both. With ends at 0
      // and 1500 ms, the log is read at 3500 ms.
      clearTimeout(timer);
      // Invalidating works by the beginning of the key, so it reaches the logs of whichever team
      // and member are in the cache under it.
      const read = () => queryClient.invalidateQueries({ queryKey: phoneCallLogsKey });
      timer = setTimeout(read, LOGGED_AFTER_MS);
    });
    // The timer has to go as well as the subscription, or leaving the page within the pause would
    // still set off a read.
    return () => {
      unsubscribe();
      clearTimeout(timer);
    };
  }, [queryClient]);
}

/** Names of the other parties, by the ids of their persons. */
function usePersonNames(teamId: string | undefined, calls: readonly PhoneCallLog[] = []) {
  const ids = calls.map((call) => createData(call).personId);
  // The loose comparison drops null and undefined alike, and the set drops repeats, so ids of a,
  // null, a and b become a and b.
  const personIds = [...new Set(ids.filter((id) => id != null))];
  // The limit equals the number of ids, so that one page has room for each person. With no ids
  // there is nothing to ask, and the query stays off. Names already read stay in place while a
  // changed list of ids is loading.
  const { data, isLoading } = usePersons({
    teamId,
    personIds,
    limit: personIds.length,
    config: { enabled: personIds.length > 0, placeholderData: keepPreviousData },
  });
  const persons = data?.pages.flatMap((page) => page.data.items) ?? [];
  // A missing part of the name counts as empty, and trimming removes the space it leaves: "Ada"
  // without a last name gives "Ada", not "Ada ". With both missing the name is '', which the table
  // treats as no name.
  const names = persons.map(({ $id, firstName = '', lastName = '' }): [string, string] => [
    $id,
    `${firstName} ${lastName}`.trim(),
  ]);
  // isLoading is true only while there is no data at all, so later reads, which keep the former
  // names, don't bring the spinners back.
  return { names: new Map(names), areNamesLoading: isLoading };
}

/** Page with the member's last calls in the selected team. */
export function CallLogs() {
  const { account } = useAccountContext();
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { data: calls, isError, refetch } = usePhoneCallLogs(teamId, account?.$id);
  const { names, areNamesLoading } = usePersonNames(teamId, calls);
  const [text, setText] = useState('');
  // Must be one of the values in CALL_TYPE_OPTIONS, since filterCalls keeps no call for a type it
  // doesn't find.
  const [callType, setCallType] = useState('all');
  useFreshLog();
  // Missing calls are passed on as undefined, which the table takes for loading, while an empty
  // list would make it say that there are no calls. A retry is offered only when there is nothing
  // to show, so a failed later read leaves the rows on screen.
  return (
    <Page title="Call Log">
      <Typography variant="h2" component="h1" sx={{ pb: 2 }}>
        Calls
      </Typography>
      {teamId && <NoNumberNotice teamId={teamId} />}
      <Dialer>
        <Card>
          <CallLogsTableFilters
            onSearchChange={setText}
            callTypeFilter={callType}
            onCallTypeChange={setCallType}
          />
          <CallLogsTable
            teamId={teamId}
            calls={
              calls &&
              filterCalls(
                calls.map((call) => createData(call, names)),
                callType,
                text,
              )
            }
            areNamesLoading={areNamesLoading}
            onRetry={isError && !calls ? refetch : undefined}
          />
        </Card>
      </Dialer>
    </Page>
  );
}

/** Tells members who may call, but have no number to call from, how to get one. */
function NoNumberNotice({ teamId }: { teamId: string }) {
  const { data: callerId } = useCallerId(teamId);
  const { hasScope } = usePermissions();
  // Nothing is shown until the numbers are known, or the notice would flash up for members who do
  // have one.
  if (!callerId || callerId.phoneNumbers.length > 0 || !hasScope('meetings.edit')) return null;
  // The scope '*' decides between a link to assign a number and a hint to ask the owner.
  // Registering one's own phone is offered in both cases.
  return (
    <Alert severity="info" sx={{ mb: 2 }}>
      <span>
        You have no number to call from.{' '}
        {hasScope('*') ? (
          <>
            You can{' '}
            <Link component={RouterLink} to={appRoutes.settings.voip(teamId)}>
              assign yourself one
            </Link>
          </>
        ) : (
          "The team's owner can assign you one"
        )}
        , or you{' '}
        <Link component={RouterLink} to={appRoutes.settings.general(teamId)}>
          register the number of your own phone
        </Link>
        .
      </span>
    </Alert>
  );
}

interface FiltersProps {
  onSearchChange: (text: string) => void;
  callTypeFilter: string;
  onCallTypeChange: (value: string) => void;
}

function CallLogsTableFilters({ onSearchChange, callTypeFilter, onCallTypeChange }: FiltersProps) {
  // The input keeps its own copy of the text and reports each change upwards. No text comes back
  // down, so clearing it in the page alone would leave the old words in the input.
  const [text, setText] = useState('');
  return (
    <Stack
      direction="row"
      sx={{ alignItems: 'center', flexWrap: 'wrap', gap: 1, px: { xs: 1, sm: 2 }, py: 1.5 }}
    >
      <InputBase
        value={text}
        placeholder="Search by name or phone number"
        onChange={({ target }) => {
          setText(target.value);
          onSearchChange(target.value);
        }}
        inputProps={{ 'aria-label': 'search-call-logs', type: 'search' }}
        endAdornment={
          <InputAdornment position="end">
            <AppIcon icon="mdi:magnify" fontSize="small" sx={{ color: text ? 'primary.main' : undefined }} />
          </InputAdornment>
        }
        sx={{
          height: 28,
          width: { xs: '100%', md: 290 },
          px: 1.5,
          typography: 'body2',
          border: 1,
          borderColor: 'greyBase.90',
          borderRadius: 100,
          bgcolor: 'background.paper',
          transition: 'width 0.3s',
          '&.Mui-focused': { width: { xs: '100%', md: 400 }, borderColor: 'primary.main' },
          '& input::-webkit-search-cancel-button': { display: 'none' },
        }}
      />
      <CallTypeFilterPill value={callTypeFilter} onChange={onCallTypeChange} />
    </Stack>
  );
}

interface PillProps {
  value: string;
  onChange: (value: string) => void;
}

/**
 * The choice belongs to the page, and only the menu's open state is kept here: the clicked element
 * is the anchor, and null means closed. For 'all' the pill gets no value, so that it looks unset
 * although an option is chosen.
 */
function CallTypeFilterPill({ value, onChange }: PillProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const chosen = CALL_TYPE_OPTIONS.find((option) => option.value === value);
  return (
    <>
      <FilterItemPill
        label="Call Type"
        aria-label="filter-call-type"
        value={value === 'all' ? undefined : chosen?.label}
        isMenuOpen={anchor !== null}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
      />
      <Menu anchorEl={anchor} open={anchor !== null} onClose={() => setAnchor(null)}>
        {CALL_TYPE_OPTIONS.map((option) => (
          <MenuItem
            key={option.value}
            selected={option === chosen}
            onClick={() => {
              onChange(option.value);
              setAnchor(null);
            }}
          >
            {option.label}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
