import { Box, Tab, Tabs } from '@mui/material';
import type { ReactNode } from 'react';

export interface PageTab {
  /** Number of the tab; it stays the same when other tabs are hidden. */
  index: number;
  label: ReactNode;
  content: ReactNode;
}

interface Props {
  /** Prefix of the tabs' and panels' ids, unique on the page. */
  id: string;
  label: string;
  tabs: PageTab[];
  selected: number;
  onSelect: (index: number) => void;
}

/** Tabs with their panels. All panels stay mounted, so that switching loses no text. */
export function TabSet({ id, label, tabs, selected, onSelect }: Props) {
  const current = tabs.some(({ index }) => index === selected) ? selected : tabs[0]?.index;
  return (
    <Box>
      <Tabs
        value={current}
        onChange={(_, index) => onSelect(index)}
        aria-label={label}
        variant="scrollable"
        scrollButtons="auto"
        allowScrollButtonsMobile
        sx={{ mb: 2, borderBottom: 1, borderColor: 'divider' }}
      >
        {tabs.map((tab) => (
          <Tab
            key={tab.index}
            value={tab.index}
            label={tab.label}
            id={`${id}-tab-${tab.index}`}
            aria-controls={`${id}-tabpanel-${tab.index}`}
          />
        ))}
      </Tabs>
      {tabs.map(({ index, content }) => (
        <Box
          key={index}
          role="tabpanel"
          hidden={index !== current}
          id={`${id}-tabpanel-${index}`}
          aria-labelledby={`${id}-tab-${index}`}
          sx={{ pb: 3 }}
        >
          {content}
        </Box>
      ))}
    </Box>
  );
}
