/*
 * Puts the interface's controls on one page in their variants, sizes, colors and states, so that a
 * change to the theme or to a control can be looked at in one place. Six section components are
 * mounted below one another within the theme; they share a small layout helper and the lists of
 * sizes and colors, but no state. What can be operated keeps its state within its own section.
 * Handlers are empty or change only that state, so no service is needed.
 */
import { yupResolver } from '@hookform/resolvers/yup';
import {
  Accordion,
  AccordionDetails,
  AccordionSummary,
  Alert,
  Avatar,
  Box,
  Button,
  type ButtonProps,
  Card,
  CardActions,
  CardContent,
  CardHeader,
  Chip,
  type ChipProps,
  Divider,
  IconButton,
  type IconButtonProps,
  Link,
  MenuItem,
  Pagination,
  Paper,
  Slider,
  Stack,
  Tab,
  Table,
  TableBody,
  TableCell,
  TableHead,
  TableRow,
  TableSortLabel,
  Tabs,
  TextField,
  ToggleButton,
  ToggleButtonGroup,
  Tooltip,
  Typography,
} from '@mui/material';
import { type ReactNode, StrictMode, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { useForm } from 'react-hook-form';
import * as yup from 'yup';
import { AppIcon } from '../../src/ui/app-icon.tsx';
import { ConfirmDialog } from '../../src/ui/confirm-dialog.tsx';
import { ContentPanel, PANEL_COLORS } from '../../src/ui/content-panel.tsx';
import { CustomizedToolTip } from '../../src/ui/customized-tooltip.tsx';
import { DialogFrame } from '../../src/ui/dialog-frame.tsx';
import { FilterItemPill } from '../../src/ui/filters/filter-item-pill.tsx';
import { type SortOrder, SortOrderFilterPill } from '../../src/ui/filters/sort-order-filter-pill.tsx';
import { FormProvider } from '../../src/ui/form/form-provider.tsx';
import { PhoneNumberField } from '../../src/ui/form/phone-number-field.tsx';
import { RHFCheckbox } from '../../src/ui/form/rhf-checkbox.tsx';
import { RHFMultiCheckbox } from '../../src/ui/form/rhf-multi-checkbox.tsx';
import { RHFOtpInput } from '../../src/ui/form/rhf-otp-input.tsx';
import { RHFRadioGroup } from '../../src/ui/form/rhf-radio-group.tsx';
import { RHFSelect } from '../../src/ui/form/rhf-select.tsx';
import { RHFSwitch } from '../../src/ui/form/rhf-switch.tsx';
import { RHFTextField } from '../../src/ui/form/rhf-text-field.tsx';
import { IconButtonTooltip } from '../../src/ui/icon-button-tooltip.tsx';
import { getAvatarColors, getInitials } from '../../src/ui/initials.ts';
import { LoadingButton } from '../../src/ui/loading-button.tsx';
import { Modal } from '../../src/ui/modal.tsx';
import { OverflowToolTip } from '../../src/ui/overflow-tooltip.tsx';
import { SettingsSection } from '../../src/ui/settings-section.tsx';
import { ThemeProvider } from '../../src/ui/theme-provider.tsx';

// The controls of `src/ui` side by side. While `npm run dev` runs, they are at /tests/gallery/index.html.

const BUTTON_COLORS = ['primary', 'secondary', 'error', 'grey', 'info', 'warning', 'success'] as const;
/**
 * Both `Button` and `IconButton` go through this list, so a new entry must be a size that both
 * know. `xlarge` is not among MUI's own sizes and depends on the theme for its looks.
 */
const SIZES = ['small', 'medium', 'large', 'xlarge'] as const;
/**
 * The type has a misspelled color reported right here, while `BUTTON_COLORS` is checked where its
 * entries are used. `brand`, `cyan`, `magenta` and `pink` go beyond MUI's own colors and need the
 * project's theme and types.
 */
const CHIP_COLORS: ChipProps['color'][] = [
  'default',
  'primary',
  'secondary',
  'error',
  'success',
  'warning',
  'info',
  'brand',
  'cyan',
  'magenta',
  'pink',
];

/**
 * Wrapping keeps long series, such as the eleven chips of a variant, within a narrow window.
 */
const Row = ({ children }: { children: ReactNode }) => (
  <Stack direction="row" sx={{ gap: 1, flexWrap: 'wrap', alignItems: 'center', my: 1 }}>
    {children}
  </Stack>
);

/**
 * Builds a grid with a row for each variant: seven colors and a disabled button, so five variants
 * give 40 buttons. Below it, three of the variants are shown in all four sizes, then come the icon
 * buttons, a button that is loading and a toggle group.
 */
function Buttons() {
  // Variants that carry a text beside their icon.
  const wide: ButtonProps['variant'][] = ['contained', 'outlined', 'text'];
  // Variants with room for an icon only. The rows test for membership in this list to decide what
  // goes into a button, so a new icon variant belongs here and not in `wide`.
  const square: ButtonProps['variant'][] = ['contained-icon', 'outlined-icon'];
  // A React element is only a description, so this one can be rendered in as many places as
  // needed.
  const icon = <AppIcon icon="mdi:close" />;
  return (
    <>
      {[...wide, ...square].map((variant) => (
        <Row key={variant}>
          {BUTTON_COLORS.map((color) => {
            // In a square button the icon is the content itself. In a wide one it is the
            // `startIcon` before the color's name, and `false` leaves that place empty.
            const isSquare = square.includes(variant);
            // An icon has no text to be named by. The label, for example `contained-icon error`,
            // gives such a button a name and tells it apart from the others in the grid.
            const name = `${variant} ${color}`;
            return (
              <Button
                key={color}
                variant={variant}
                color={color}
                aria-label={name}
                startIcon={!isSquare && icon}
              >
                {isSquare ? icon : color}
              </Button>
            );
          })}
          <Button variant={variant} disabled aria-label={`${variant} disabled`}>
            {square.includes(variant) ? icon : 'disabled'}
          </Button>
        </Row>
      ))}
      {(['contained', 'contained-icon', 'outlined-icon'] as const).map((variant) => (
        <Row key={variant}>
          {SIZES.map((size) => (
            <Button key={size} variant={variant} size={size} aria-label={`${variant} ${size}`}>
              {variant === 'contained' ? size : icon}
            </Button>
          ))}
        </Row>
      ))}
      <Row>
        {SIZES.map((size) => (
          <IconButton key={size} size={size} aria-label={`icon ${size}`}>
            {icon}
          </IconButton>
        ))}
        {(['grey', 'primary', 'secondary', 'error'] as IconButtonProps['color'][]).map((color) => (
          <IconButtonTooltip key={color} title={`icon ${color}`} color={color}>
            {icon}
          </IconButtonTooltip>
        ))}
        <LoadingButton loading variant="contained" startIcon={icon}>
          Saving
        </LoadingButton>
        <ToggleButtonGroup size="small" value="a" exclusive>
          <ToggleButton value="a">List</ToggleButton>
          <ToggleButton value="b">Board</ToggleButton>
          <ToggleButton value="c">Calendar</ToggleButton>
        </ToggleButtonGroup>
      </Row>
    </>
  );
}

/**
 * Shows chips, avatars, alerts, panels and text styles. The closing and deleting handlers do
 * nothing, but they must be passed, since MUI shows the cross on a chip or an alert only when
 * there is a handler for it.
 */
function Labels() {
  // The names differ in number of words, in case and in accents, to try out the initials. They are
  // also keys below, so each may occur only once. The row of sizes takes them by index: with six
  // sizes and five names, `2xlarge` hands `undefined` to `getInitials`.
  const names = ['Olga Owner', 'Max Mustermann', 'ana', 'Li Wei Chen', 'Zoë Ångström'];
  return (
    <>
      {(['filled', 'outlined', 'contained'] as const).map((variant) => (
        <Row key={variant}>
          {CHIP_COLORS.map((color) => (
            <Chip key={color} variant={variant} color={color} label={`${variant} ${color}`} />
          ))}
        </Row>
      ))}
      <Row>
        <Chip size="medium" label="medium" icon={<AppIcon icon="mdi:close" fontSize="xsmall" />} />
        <Chip size="large" label="large" avatar={<Avatar>L</Avatar>} onDelete={() => {}} />
        {(['xsmall', 'small', 'medium', 'large', 'xlarge', '2xlarge'] as const).map((size, i) => (
          <Avatar key={size} variant={`circular-${size}`}>
            {getInitials(names[i])}
          </Avatar>
        ))}
        {names.map((name) => {
          // The three colors belong together and are worked out from the name, so they are passed
          // on as a set for background, text and border.
          const { bgColor, color, borderColor } = getAvatarColors(name);
          return (
            <Avatar
              key={name}
              variant="circular-medium"
              sx={{ bgcolor: bgColor, color, border: `1px solid ${borderColor}` }}
            >
              {getInitials(name)}
            </Avatar>
          );
        })}
      </Row>
      <Row>
        {(['success', 'info', 'warning', 'error'] as const).map((severity) => (
          <Alert key={severity} severity={severity} onClose={() => {}}>
            Meeting type updated successfully
          </Alert>
        ))}
      </Row>
      <Row>
        {(Object.keys(PANEL_COLORS) as (keyof typeof PANEL_COLORS)[]).map((color) => (
          <ContentPanel key={color} color={color} title="Attention!">
            <Typography>Do you really want to switch the team?</Typography>
          </ContentPanel>
        ))}
      </Row>
      <Row>
        {(['h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'body1', 'body2', 'subtitle1', 'subtitle2'] as const).map(
          (variant) => (
            <Typography key={variant} variant={variant}>
              {variant} Meetings Łódź
            </Typography>
          ),
        )}
        <Typography>plain text</Typography> <Link href="#">A link</Link>
      </Row>
    </>
  );
}

/**
 * `label` is what yup puts into its messages, as in "Name is a required field". The length of
 * `code` is tested only once there is a value: yup skips the test for `undefined`, while an empty
 * text has length 0 and fails.
 */
const rules = yup.object({
  name: yup.string().label('Name').required(),
  notes: yup.string(),
  type: yup.string().label('Record type').required(),
  tags: yup.array().of(yup.string()).min(1, 'Choose a tag'),
  code: yup.string().length(6, 'The code has 6 digits'),
});

/**
 * The form controls get a `name` and no value, since the values live in the form that
 * `FormProvider` is given. `type` and `tags` each appear in two controls, a select and a group of
 * buttons or boxes, which therefore stand for the same value. `agree`, `on` and `off` have no
 * entry in `rules`, so nothing is demanded of them.
 */
function Fields() {
  // `name` and `type` start without a value, so pressing Save at once brings up their errors.
  // `tags` starts with one entry, which satisfies its minimum of one; clearing it shows "Choose a
  // tag". A valid form goes to an empty handler and changes nothing.
  const methods = useForm({
    resolver: yupResolver(rules),
    defaultValues: { notes: 'Some notes', tags: ['a'] },
  });
  // The values must fit the defaults above: `a` in `tags` means that Candidate is chosen at the
  // start. The chips of the tags select show the value, `a`, and not the label.
  const options = [
    { label: 'Candidate', value: 'a' },
    { label: 'Client', value: 'b' },
  ];
  // MUI's select reads `value` from its direct children, so these are plain elements in an array
  // and not a component that wraps them. The same array serves three selects.
  const items = options.map(({ label, value }) => (
    <MenuItem key={value} value={value}>
      {label}
    </MenuItem>
  ));
  // Columns are set from the `md` breakpoint upwards only. In narrower windows the fields stand in
  // a single column.
  return (
    <FormProvider methods={methods} onSubmit={() => {}}>
      <Box
        sx={{
          display: 'grid',
          gap: 2,
          gridTemplateColumns: { md: '1fr 1fr 1fr' },
          my: 2,
          alignItems: 'start',
        }}
      >
        <RHFTextField name="name" label="Name" placeholder="Enter a name" maxCharacters={20} />
        <RHFTextField name="notes" label="Notes" multiline minRows={3} />
        <TextField label="Disabled" disabled value="Fixed" />
        <RHFSelect name="type" label="Record type" placeholder="Select a type">
          {items}
        </RHFSelect>
        <RHFSelect
          name="tags"
          label="Tags"
          multiple
          renderChips={(selected: string[]) => selected.map((one) => <Chip key={one} label={one} />)}
        >
          {items}
        </RHFSelect>
        <TextField select label="Select in a text field" value="a">
          {items}
        </TextField>
        <RHFOtpInput name="code" />
        <Stack>
          <RHFCheckbox name="agree" label="Remember me" />
          <RHFMultiCheckbox name="tags" options={options} />
        </Stack>
        <Stack>
          <RHFRadioGroup
            name="type"
            options={options}
            renderOptionEndAdorment={() => <Chip label="Personal" />}
          />
          <Row>
            <RHFSwitch name="on" aria-label="Quiet mode" />
            <RHFSwitch name="off" aria-label="Disabled switch" disabled />
          </Row>
          <Slider defaultValue={40} aria-label="Volume" />
        </Stack>
      </Box>
      <Button type="submit" variant="contained">
        Save
      </Button>
    </FormProvider>
  );
}

/**
 * Prints the number beside its field, so that what the field shows can be compared with what it
 * hands to `onChange`.
 */
function Phone() {
  // The field is controlled: what it reports has to be stored here and handed back, or typing
  // would have no effect. The first value has its country code, and that code fits
  // `defaultCountry`.
  const [number, setNumber] = useState('+4930901820');
  return (
    <Row>
      <PhoneNumberField
        placeholder="Enter phone number"
        defaultCountry="DE"
        value={number}
        onChange={setNumber}
        sx={{ width: 300 }}
      />
      <output>{number}</output>
    </Row>
  );
}

/**
 * Shows pills, tabs, accordions, a card, a table and a settings section. The pills get a number, a
 * word, zero and no value at all, so that each case can be seen. The first accordion takes its
 * starting state from the theme or MUI, the second is closed explicitly. In the table, a box of
 * 160 pixels is too narrow for the long name but not for the short one, which shows both cases of
 * `OverflowToolTip`.
 */
function Surfaces() {
  // The tabs have no `value` of their own, so MUI numbers them by position: 0 is Summary and 1 is
  // Database notes.
  const [tab, setTab] = useState(0);
  // The pill holds no order itself. It is given this one and the setter, so choosing another order
  // shows at once.
  const [order, setOrder] = useState<SortOrder>('desc');
  return (
    <>
      <Row>
        <FilterItemPill label="From" value={1} />
        <FilterItemPill label="Meeting Type" value="All" isMenuOpen />
        <FilterItemPill label="Tags" value={0} startIcon={<AppIcon icon="mdi:close" />} />
        <SortOrderFilterPill filterValue={order} setFilterValue={setOrder} />
        <FilterItemPill label="Today" hideEndIcon />
      </Row>
      <Tabs value={tab} onChange={(_, next) => setTab(next)}>
        <Tab label="Summary" icon={<AppIcon icon="mdi:close" />} />
        <Tab label="Database notes" />
      </Tabs>
      <Box sx={{ display: 'grid', gap: 2, gridTemplateColumns: { md: '1fr 1fr' }, my: 2 }}>
        <div>
          <Accordion>
            <AccordionSummary>Education</AccordionSummary>
            <AccordionDetails>
              <Typography sx={{ p: 3 }}>Read law in Kraków.</Typography>
            </AccordionDetails>
          </Accordion>
          <Accordion defaultExpanded={false} sx={{ mt: 1 }}>
            <AccordionSummary>Experience</AccordionSummary>
            <AccordionDetails>…</AccordionDetails>
          </Accordion>
        </div>
        <Card>
          <CardHeader title="Calls" subheader="Last 30 days" />
          <CardContent>Numbers</CardContent>
          <CardActions>
            <Button size="small">More</Button>
          </CardActions>
        </Card>
        <Paper>
          <Table>
            <TableHead>
              <TableRow>
                <TableCell>
                  <TableSortLabel active>Name</TableSortLabel>
                </TableCell>
                <TableCell>Since</TableCell>
              </TableRow>
            </TableHead>
            <TableBody>
              <TableRow>
                <TableCell>
                  <Box sx={{ width: 160 }}>
                    <OverflowToolTip>A name that is much too long for its place</OverflowToolTip>
                    <OverflowToolTip>Short</OverflowToolTip>
                  </Box>
                </TableCell>
                <TableCell>Mar 5, 2025</TableCell>
              </TableRow>
            </TableBody>
          </Table>
          <Divider>or</Divider>
          <Pagination count={5} variant="outlined" sx={{ p: 2 }} />
        </Paper>
        <SettingsSection title="Recording" description="What is kept of your meetings">
          Content
        </SettingsSection>
      </Box>
    </>
  );
}

/**
 * Opens dialogs from a row of buttons and shows two kinds of tooltip, which need only the pointer.
 * The form dialog has twelve fields, enough to see how a long content behaves between title and
 * buttons.
 */
function Overlays() {
  // Holds the name of the open dialog, or an empty text for none, so two can't be open together.
  // The names come from the buttons below and must match the comparisons in the `open` props.
  // `confirm` and `danger` share one dialog, which differs only in its `danger` flag.
  const [open, setOpen] = useState('');
  const [error, setError] = useState<string>();
  const close = () => setOpen('');
  // Stands in for a save that is refused. It ends normally and reports the failure through
  // `error`, not by throwing, so the dialog stays open with its message.
  const fail = async () => {
    // Takes away the message of the last attempt. Otherwise a second try would end with the same
    // text, and nothing would show that it had run.
    setError(undefined);
    // Half a second is long enough to see the dialog while its submission is under way.
    await new Promise((resolve) => setTimeout(resolve, 500));
    setError('The role could not be saved.');
  };
  return (
    <Row>
      {['form', 'confirm', 'danger', 'modal'].map((name) => (
        <Button key={name} onClick={() => setOpen(name)}>
          Open {name}
        </Button>
      ))}
      <Tooltip title="A plain tooltip">
        <Button>Plain tooltip</Button>
      </Tooltip>
      <CustomizedToolTip
        tooltipTitle="Quiet mode"
        message="Stops calls from ringing in your browser."
        onNext="#"
      >
        <Button>Rich tooltip</Button>
      </CustomizedToolTip>
      <DialogFrame
        open={open === 'form'}
        title="Edit Role"
        onClose={close}
        submitLabel="Save"
        onSubmit={fail}
        error={error}
        aside={<Button size="small">Undo</Button>}
      >
        {Array.from({ length: 12 }, (_, row) => (
          <TextField key={row} fullWidth label={`Scope ${row + 1}`} sx={{ mb: 2 }} />
        ))}
      </DialogFrame>
      <ConfirmDialog
        open={open === 'confirm' || open === 'danger'}
        danger={open === 'danger'}
        onClose={close}
        onConfirm={() => {}}
        title="Delete Role"
      >
        Members with this role lose it.
      </ConfirmDialog>
      <Modal id="version" open={open === 'modal'} onClose={close}>
        <Typography id="version-modal-title" variant="h3">
          Version Update
        </Typography>
        <Typography id="version-modal-description">
          The version of the application has changed. Please reload the page to apply the changes.
        </Typography>
      </Modal>
    </Row>
  );
}

// The page that loads this script must have an element with the id `root`, or `createRoot` throws.
// The sections stand inside `ThemeProvider` because their added variants, sizes and colors come
// from the theme. `StrictMode` renders components twice during development, which brings out those
// that are not pure.
createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <ThemeProvider>
      <Box component="main" sx={{ p: 3 }}>
        <Buttons />
        <Labels />
        <Fields />
        <Phone />
        <Surfaces />
        <Overlays />
      </Box>
    </ThemeProvider>
  </StrictMode>,
);
