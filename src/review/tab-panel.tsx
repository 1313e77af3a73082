import Box from '@mui/material/Box';
import Tab from '@mui/material/Tab';
import Tabs from '@mui/material/Tabs';
import type { ReactNode } from 'react';

export interface PageTab {
  /** Fixed, whatever other tabs are shown. */
  index: number;
  label: string;
  content: ReactNode;
}

interface Props {
  label: string;
  tabs: PageTab[];
  selected: number;
  onSelect: (index: number) => void;
}

/** Tabs over their panels. All panels stay, so that switching loses and re-reads nothing. */
export function TabSet({ label, tabs, selected, onSelect }: Props) {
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
            id={`meeting-history-tab-${tab.index}`}
            aria-controls={`meeting-history-tabpanel-${tab.index}`}
          />
        ))}
      </Tabs>
      {tabs.map(({ index, content }) => (
        <TabPanel key={index} value={current} index={index}>
          {content}
        </TabPanel>
      ))}
    </Box>
  );
}

function TabPanel({ value, index, children }: { value?: number; index: number; children: ReactNode }) {
  return (
    <Box
      role="tabpanel"
      hidden={value !== index}
      id={`meeting-history-tabpanel-${index}`}
      aria-labelledby={`meeting-history-tab-${index}`}
      sx={{ pb: 3 }}
    >
      {children}
    </Box>
  );
}
