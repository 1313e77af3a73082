import { Box, CircularProgress, IconButton, MenuItem } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { type ReactNode, useRef, useState } from 'react';
import { AppIcon } from '../app-icon.tsx';
import { debounce, isCancellation } from '../debounce.ts';
import { Logger } from '../logger.ts';
import { OverflowSpan } from '../overflow-span.tsx';
import { containsText } from '../text.ts';
import { PickerButton } from './picker-button.tsx';
import { SearchPopover } from './search-popover.tsx';

export interface MenuOption {
  id: string;
  name: string;
  disabled?: boolean;
}

/** Searches options for the typed text. The signal aborts when a newer text is searched. */
export type LoadOptions = (text: string, signal: AbortSignal) => Promise<MenuOption[]>;

interface Props {
  /** Name of the choice for screen readers. */
  label: string;
  value?: MenuOption | null;
  /** Called with null when the chosen option is unlinked. */
  onChange: (option: MenuOption | null) => void;
  /** Fixed list of options; without it, `loadOptions` searches. */
  options?: MenuOption[];
  loadOptions?: LoadOptions;
  /** Says for people why a search has failed. */
  formatFailure?: (error: unknown) => string;
  /** Pause in typing before the search begins. */
  debounceMs?: number;
  placeholder?: string;
  saving?: boolean;
  disabled?: boolean;
  renderOptionEndAdornment?: (option: MenuOption) => ReactNode;
  /** Leaves out the green background of options with an element at their end. */
  disableAdornmentBgColor?: boolean;
  /** Whether an option is marked as the current one; by default the one with the value's id. */
  getHighlightedOption?: (option: MenuOption) => boolean;
  menuFullWidth?: boolean;
  /** Prevents unlinking the chosen option. */
  isRequired?: boolean;
}

interface Found {
  options: MenuOption[];
  loading?: boolean;
  error?: string;
}

/** Searches after a pause in typing. Only results for the newest text count, and none after `forget`. */
function useOptionSearch(
  loadOptions: LoadOptions | undefined,
  formatFailure: (error: unknown) => string,
  debounceMs: number,
) {
  const [found, setFound] = useState<Found>({ options: [] });
  const wanted = useRef<string>(undefined);
  const [search] = useState(() =>
    debounce(async (load: LoadOptions, text: string, signal: AbortSignal) => {
      if (wanted.current !== text) return [];
      setFound({ options: [], loading: true });
      return load(text, signal);
    }, debounceMs),
  );
  const searchFor = async (text: string) => {
    if (!loadOptions) return;
    wanted.current = text;
    // Nothing can be said before the search, which begins after a pause.
    if (found.options.length === 0) setFound({ options: [], loading: true });
    let result: Found;
    try {
      result = { options: await search(loadOptions, text) };
    } catch (error) {
      if (isCancellation(error)) return;
      Logger.error(error);
      result = { options: [], error: formatFailure(error) };
    }
    if (wanted.current === text) setFound(result);
  };
  const forget = () => {
    wanted.current = undefined;
    setFound({ options: [] });
  };
  return { found, searchFor, forget };
}

/** Button that shows the chosen option and opens a menu with a search field. */
export function SearchableMenu({
  label,
  value,
  onChange,
  options,
  loadOptions,
  formatFailure = () => 'The search failed. Please try again.',
  debounceMs = 500,
  placeholder = 'Search for an option',
  saving = false,
  disabled = false,
  renderOptionEndAdornment,
  disableAdornmentBgColor = false,
  getHighlightedOption = (option) => option.id === value?.id,
  menuFullWidth = false,
  isRequired = false,
}: Props) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [text, setText] = useState('');
  const { found, searchFor, forget } = useOptionSearch(loadOptions, formatFailure, debounceMs);
  const isNarrow = useMediaQuery('(max-width: 502.95px)', { noSsr: true });

  const shown = options?.filter(({ name }) => containsText(name, text)) ?? found.options;

  const type = (newText: string) => {
    setText(newText);
    searchFor(newText);
  };
  const close = () => {
    setAnchor(null);
    setText('');
    forget();
  };
  const choose = (option: MenuOption | null) => {
    onChange(option);
    close();
  };

  const renderOption = (option: MenuOption) => {
    const end = renderOptionEndAdornment?.(option);
    const isCurrent = getHighlightedOption(option);
    const ground = end && !disableAdornmentBgColor ? 'greenBase.98' : undefined;
    return (
      <MenuItem
        key={option.id}
        disabled={option.disabled}
        aria-current={isCurrent || undefined}
        onClick={() => choose(option)}
        sx={{
          gap: 1,
          justifyContent: 'space-between',
          bgcolor: ground ?? (isCurrent ? 'purpleBase.96' : undefined),
          color: isCurrent ? 'text.primary' : undefined,
          '&:hover': { bgcolor: 'greyBase.96' },
        }}
      >
        <OverflowSpan>{option.name}</OverflowSpan>
        {end}
      </MenuItem>
    );
  };

  return (
    <>
      <PickerButton
        label={label}
        isOpen={anchor !== null}
        saving={saving}
        disabled={disabled}
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        {value?.name ?? 'Select an option'}
      </PickerButton>
      <SearchPopover
        anchorEl={anchor}
        onClose={close}
        search={[text, type]}
        placeholder={placeholder}
        label={label}
        width={menuFullWidth && !isNarrow ? Math.max(anchor?.offsetWidth ?? 0, 300) : 300}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      >
        {found.loading ? (
          <Box component="li" sx={{ height: 60, display: 'grid', placeItems: 'center' }}>
            <CircularProgress size={24} aria-label="Loading" />
          </Box>
        ) : shown.length > 0 ? (
          shown.map(renderOption)
        ) : value && !found.error ? (
          <ChosenOption name={value.name} onUnlink={isRequired ? undefined : () => choose(null)} />
        ) : (
          <MenuItem disabled sx={{ justifyContent: 'center', whiteSpace: 'normal' }}>
            {found.error ?? (loadOptions && !text ? 'Type to search' : 'No options found')}
          </MenuItem>
        )}
      </SearchPopover>
    </>
  );
}

function ChosenOption({ name, onUnlink }: { name: string; onUnlink?: () => void }) {
  return (
    <Box
      component="li"
      sx={{ display: 'flex', alignItems: 'center', gap: 1, pl: 2, pr: 1, py: 0.5, bgcolor: 'purpleBase.96' }}
    >
      <OverflowSpan sx={{ flexGrow: 1 }}>{name}</OverflowSpan>
      {onUnlink && (
        <IconButton size="small" aria-label={`Unlink ${name}`} onClick={onUnlink}>
          <AppIcon icon="mdi:close" fontSize="small" />
        </IconButton>
      )}
    </Box>
  );
}
