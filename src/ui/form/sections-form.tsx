import { Box, Button, Chip, Stack, Tab, Tabs, Typography } from '@mui/material';
import { type ComponentProps, type ReactNode, useState } from 'react';
import {
  type FieldErrors,
  type FieldValues,
  FormProvider,
  get,
  type SubmitHandler,
  type UseFormReturn,
  useFormState,
  useWatch,
} from 'react-hook-form';
import { useLocation } from 'react-router';
import { FORM_HEAD_ANCHOR, useAlertContext } from '../alerts.tsx';
import { AppIcon } from '../app-icon.tsx';
import { ConfirmDialog } from '../confirm-dialog.tsx';
import { ContentPanel } from '../content-panel.tsx';
import { CustomizedToolTip } from '../customized-tooltip.tsx';
import { HIDDEN_FROM_SIGHT } from '../hidden-from-sight.ts';
import { SCROLLS_AWAY_WHEN_LOW } from '../low-window.ts';
import { useKeptForm } from '../typed-text/kept-text.ts';
import { useUnsavedText } from '../typed-text/use-unsaved-text.ts';

export interface FormSection {
  value: string;
  label: string;
  help: Omit<ComponentProps<typeof CustomizedToolTip>, 'children'>;
  /** Names of the section's fields. */
  fields: string[];
  /** Name of a list field whose length is shown beside the label. */
  counted?: string;
  content: ReactNode;
}

interface Props<Values extends FieldValues, Output> {
  label: string;
  methods: UseFormReturn<Values, unknown, Output>;
  sections: FormSection[];
  /** Marks sections as complete even if they weren't opened yet. */
  marksAll?: boolean;
  /** Whether the form is being saved. It is blocked then, since its page goes with the success. */
  isSaving: boolean;
  onClose: () => void;
  /** Question before changes are discarded. */
  closeQuestion: string;
  /** Asks even if nothing was changed. */
  alwaysAsks?: boolean;
  /** Buttons that save through `submit`, which shows what is wrong instead where something is. */
  actions: (submit: (save: SubmitHandler<Output>) => void) => ReactNode;
}

/**
 * Form that shows one section at a time, below a bar with tabs and buttons that stays in view. Changing the section
 * checks the fields, and a refused save opens the section with the error. Only the buttons save, not Enter.
 */
export function SectionsForm<Values extends FieldValues, Output>({
  label,
  methods,
  sections,
  marksAll = false,
  isSaving,
  onClose,
  closeQuestion,
  alwaysAsks = false,
  actions,
}: Props<Values, Output>) {
  const { errors, isDirty } = useFormState({ control: methods.control });
  const { showAlert } = useAlertContext();
  const [isClosing, setIsClosing] = useState(false);
  useUnsavedText(isDirty);
  useKeptForm(useLocation().pathname, isDirty, methods);
  const [current, setCurrent] = useState(sections[0]!.value);
  const [opened, setOpened] = useState([current]);
  const isWrong = ({ fields }: FormSection, found: FieldErrors = errors) =>
    fields.some((field) => get(found, field));

  const show = (value: string) => {
    setCurrent(value);
    setOpened((before) => [...new Set([...before, value])]);
  };
  const submit = (save: SubmitHandler<Output>) =>
    void methods.handleSubmit(save, (found) => {
      showAlert('Please fill in all required fields', 'error');
      const wrong = sections.filter((section) => isWrong(section, found));
      if (wrong[0] && !wrong.some(({ value }) => value === current)) show(wrong[0].value);
    })();

  return (
    <FormProvider {...methods}>
      <Box component="h1" sx={HIDDEN_FROM_SIGHT}>
        {label}
      </Box>
      <Box
        sx={{
          anchorName: FORM_HEAD_ANCHOR,
          position: 'sticky',
          // Below the navigation.
          top: 73,
          zIndex: 30,
          display: 'flex',
          flexWrap: { xs: 'wrap', md: 'nowrap' },
          alignItems: 'center',
          gap: { xs: 1, md: 2 },
          px: { xs: 1, sm: 2 },
          pt: { xs: 1, md: 0 },
          bgcolor: 'background.paper',
          borderBottom: 1,
          borderColor: 'divider',
          ...SCROLLS_AWAY_WHEN_LOW,
        }}
      >
        <Button
          size="small"
          color="grey"
          aria-label="Close"
          onClick={() => (isDirty || alwaysAsks ? setIsClosing(true) : onClose())}
          sx={{ flexShrink: 0, minWidth: 0, gap: 1, px: { xs: 1, sm: 2 } }}
        >
          <AppIcon icon="mdi:close" />
          <Box component="span" sx={{ display: { xs: 'none', sm: 'inline' } }}>
            Close
          </Box>
        </Button>
        <Tabs
          value={current}
          onChange={(_, value) => {
            void methods.trigger();
            show(value);
          }}
          aria-label={label}
          variant="scrollable"
          allowScrollButtonsMobile
          sx={{
            order: { xs: 1, md: 0 },
            width: { xs: '100%', md: 'auto' },
            flexGrow: 1,
            '& .MuiTab-root': { flex: '1 0 auto', maxWidth: 'none', px: { xs: 0.75, lg: 2 }, py: 1 },
            // Marks and counts change the tabs' widths, which the library's moving line wouldn't follow.
            '& .MuiTabs-indicator': { display: 'none' },
            '& .Mui-selected': { boxShadow: 'inset 0 -4px currentColor' },
          }}
        >
          {sections.map((section) => (
            <Tab
              key={section.value}
              value={section.value}
              id={`section-tab-${section.value}`}
              aria-controls={`section-${section.value}`}
              label={
                <TabContent
                  section={section}
                  isActive={section.value === current}
                  isWrong={isWrong(section)}
                  isMarked={marksAll || opened.includes(section.value)}
                />
              }
            />
          ))}
        </Tabs>
        <Stack direction="row" sx={{ flexShrink: 0, gap: 1, ml: 'auto' }}>
          {actions(submit)}
        </Stack>
      </Box>
      {sections.map(({ value, content }) => (
        <Box
          key={value}
          role="tabpanel"
          id={`section-${value}`}
          aria-labelledby={`section-tab-${value}`}
          hidden={value !== current}
          inert={isSaving}
          sx={{ p: { xs: 2, md: 3 } }}
        >
          {/* Opened sections stay mounted, so that their editors keep the undo history. */}
          {opened.includes(value) && content}
        </Box>
      ))}
      {isClosing && (
        <ConfirmDialog title="Are You Sure?" onClose={() => setIsClosing(false)} onConfirm={onClose}>
          <ContentPanel color="warning" title="Attention!">
            {closeQuestion}
          </ContentPanel>
        </ConfirmDialog>
      )}
    </FormProvider>
  );
}

interface TabContentProps {
  section: FormSection;
  isActive: boolean;
  isWrong: boolean;
  isMarked: boolean;
}

function markOf({ isActive, isWrong, isMarked }: TabContentProps) {
  if (isActive) return { text: 'Current', color: 'text.secondary' };
  if (isWrong) return { text: 'Incomplete', color: 'error.dark' };
  return { text: isMarked ? 'Complete' : '', color: 'success.dark' };
}

function TabContent(props: TabContentProps) {
  const { section, isActive, isWrong, isMarked } = props;
  const mark = markOf(props);
  return (
    <Stack sx={{ alignItems: 'flex-start', textAlign: 'left', width: '100%' }}>
      <Typography variant="subtitle1" component="span" sx={{ minHeight: 16, color: mark.color }}>
        {mark.text}
      </Typography>
      <Stack direction="row" component="span" sx={{ alignItems: 'center', gap: 0.75 }}>
        {section.label}
        <Box component="span" sx={{ display: { xs: 'none', md: 'inline-flex' }, color: 'text.secondary' }}>
          {/* At the side, it would cover the next tab. */}
          <CustomizedToolTip {...section.help} placement="bottom">
            <AppIcon icon="mdi:information-outline" fontSize="small" />
          </CustomizedToolTip>
        </Box>
        {section.counted && isMarked && <Count name={section.counted} isActive={isActive} />}
        {isWrong && (
          <AppIcon icon="mdi:alert-outline" aria-label="Something is missing" sx={{ color: 'error.main' }} />
        )}
      </Stack>
    </Stack>
  );
}

function Count({ name, isActive }: { name: string; isActive: boolean }) {
  const { length }: unknown[] = useWatch({ name });
  if (length === 0) return null;
  return (
    <Chip
      size="small"
      variant="outlined"
      label={length}
      sx={{
        display: { xs: 'none', sm: 'inline-flex' },
        height: 18,
        opacity: isActive ? 1 : 0.6,
        '& .MuiChip-label': { px: 0.75 },
      }}
    />
  );
}
