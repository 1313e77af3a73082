import { Box, Button, Checkbox, Chip, Divider, MenuItem, type MenuItemProps } from '@mui/material';
import {
  type KeyboardEvent,
  type MouseEvent,
  memo,
  type ReactNode,
  useCallback,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { AppIcon } from '../app-icon.tsx';
import { OverflowSpan } from '../overflow-span.tsx';
import type { SelectOption } from '../select-option.ts';
import { containsText } from '../text.ts';
import { isDivider } from './divider-option.ts';
import { SearchPopover } from './search-popover.tsx';

interface MenuProps<Option extends SelectOption> {
  label: string;
  options: Option[];
  value: string[];
  /** Adds a row that selects every option. */
  all?: boolean;
  /** Called with the whole new selection after each change. */
  onSelect: (selected: Option[]) => void;
  renderOptionEndAdornment?: (option: Option) => ReactNode;
  showSearch?: boolean;
  width?: number;
  /** The menu is open while it has an anchor. */
  anchorEl: HTMLElement | null;
  onClose: () => void;
}

/** Menu entry with a checkbox. */
export function CheckboxMenuItem({ checked, children, ...props }: MenuItemProps & { checked: boolean }) {
  return (
    <MenuItem role="menuitemcheckbox" aria-checked={checked} {...props}>
      <Checkbox size="small" checked={checked} tabIndex={-1} disableRipple aria-hidden sx={{ p: 0, mr: 1 }} />
      {children}
    </MenuItem>
  );
}

interface OptionRowProps<Option extends SelectOption> {
  option: Option;
  checked: boolean;
  endAdornment: ReactNode;
  choose: (option: Option, isOnly: boolean) => void;
}

/** Shows the chip "Only" of the row under a mouse, or of the one that the arrow keys have reached. */
const WITH_ONLY = {
  '& .only': {
    position: 'absolute',
    right: 8,
    opacity: 0,
    transition: 'opacity 0.2s',
    '@media (hover: none)': { visibility: 'hidden' },
  },
  '@media (hover: hover)': { '&:hover .only': { opacity: 1 } },
  '&.Mui-focusVisible .only, & .only:focus': { opacity: 1, visibility: 'visible' },
};

const OptionRow = memo(function OptionRow<Option extends SelectOption>({
  option,
  checked,
  endAdornment,
  choose,
}: OptionRowProps<Option>) {
  const nameId = useId();
  const only = useRef<HTMLDivElement>(null);
  const chooseOnly = (event: MouseEvent) => {
    // A finger sees no chip: it means the row.
    if ((event.nativeEvent as PointerEvent).pointerType === 'touch') return;
    event.stopPropagation();
    choose(option, true);
  };
  const leaveOnly = ({ key, currentTarget }: KeyboardEvent) => {
    if (key !== 'Enter' && key !== ' ') currentTarget.parentElement?.focus();
  };
  return (
    <CheckboxMenuItem
      checked={checked}
      aria-labelledby={nameId}
      onClick={() => choose(option, false)}
      onKeyDown={({ key }) => key === 'ArrowRight' && only.current?.focus()}
      sx={WITH_ONLY}
    >
      <Box id={nameId} sx={{ display: 'contents' }}>
        <OverflowSpan sx={{ flexGrow: 1 }}>{option.label}</OverflowSpan>
        {endAdornment}
      </Box>
      <Chip
        ref={only}
        className="only"
        size="small"
        label="Only"
        tabIndex={-1}
        onClick={chooseOnly}
        onKeyDown={leaveOnly}
      />
    </CheckboxMenuItem>
  );
}) as <Option extends SelectOption>(props: OptionRowProps<Option>) => ReactNode;

/** Menu for several choices; it stays open meanwhile. */
export function MultiSelectFiltersMenu<Option extends SelectOption>({
  label,
  options,
  value,
  all = true,
  onSelect,
  renderOptionEndAdornment,
  showSearch = true,
  width = 500,
  anchorEl,
  onClose,
}: MenuProps<Option>) {
  const [text, setText] = useState('');
  const selectable = options.filter((option) => !isDivider(option));
  const selected = selectable.filter((option) => value.includes(option.value));
  const areAllSelected = selected.length === selectable.length;
  const shown = options.filter((option) => containsText(option.label, text));

  const toggle = (option: Option) =>
    onSelect(
      selected.includes(option) ? selected.filter((other) => other !== option) : [...selected, option],
    );
  const choices = useRef({ toggle, onSelect });
  useLayoutEffect(() => {
    choices.current = { toggle, onSelect };
  });
  // The same function each time, so that only the changed one of hundreds of rows is rendered again.
  const choose = useCallback((option: Option, isOnly: boolean) => {
    if (isOnly) choices.current.onSelect([option]);
    else choices.current.toggle(option);
  }, []);

  return (
    <SearchPopover
      anchorEl={anchorEl}
      onClose={() => {
        setText('');
        onClose();
      }}
      search={showSearch ? [text, setText] : undefined}
      label={label}
      width={width}
    >
      {all &&
        !text && [
          <CheckboxMenuItem
            key="all"
            checked={areAllSelected}
            onClick={() => onSelect(areAllSelected ? [] : selectable)}
          >
            All
          </CheckboxMenuItem>,
          <Divider key="below-all" component="li" />,
        ]}
      {shown.map((option, index) =>
        isDivider(option) ? (
          <Divider key={`divider-${index}`} component="li" />
        ) : (
          <OptionRow
            key={option.value}
            option={option}
            checked={value.includes(option.value)}
            endAdornment={renderOptionEndAdornment?.(option)}
            choose={choose}
          />
        ),
      )}
    </SearchPopover>
  );
}

type FieldProps<Option extends SelectOption> = Omit<MenuProps<Option>, 'anchorEl' | 'onClose'>;

const SHOWN_CHIPS = 2;

/** Button that shows the chosen options as chips and opens their menu. */
export function MultiSelectField<Option extends SelectOption>(props: FieldProps<Option>) {
  const { label, options, value, onSelect } = props;
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const selected = options.filter((option) => !isDivider(option) && value.includes(option.value));
  return (
    <Box sx={{ position: 'relative' }}>
      <Button
        variant="outlined"
        color="grey"
        fullWidth
        aria-label={`${label}: ${selected.map((option) => option.label).join(', ') || 'none'}`}
        aria-haspopup="menu"
        aria-expanded={anchor !== null}
        onClick={(event) => setAnchor(event.currentTarget)}
        endIcon={<AppIcon icon="mdi:arrow-drop-down" sx={{ color: 'grey.main' }} />}
        sx={{ justifyContent: 'space-between', textTransform: 'none', minHeight: 40 }}
      >
        <span>{selected.length === 0 && 'Select option'}</span>
      </Button>
      {/* Above the button, not in it: each chip has its own button, and buttons can't be nested. */}
      <Box
        sx={{
          position: 'absolute',
          inset: '0 40px 0 16px',
          display: 'flex',
          alignItems: 'center',
          gap: 0.5,
          pointerEvents: 'none',
          '& .MuiChip-deleteIcon': { pointerEvents: 'auto' },
        }}
      >
        {selected.slice(0, SHOWN_CHIPS).map((option) => (
          <Chip
            key={option.value}
            size="small"
            label={option.label}
            onDelete={() => onSelect(selected.filter((other) => other !== option))}
            sx={{ minWidth: 0 }}
          />
        ))}
        {selected.length > SHOWN_CHIPS && <Chip size="small" label={`+${selected.length - SHOWN_CHIPS}`} />}
      </Box>
      <MultiSelectFiltersMenu
        {...props}
        width={anchor?.offsetWidth}
        anchorEl={anchor}
        onClose={() => setAnchor(null)}
      />
    </Box>
  );
}
