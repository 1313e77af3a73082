import { type PageTab, TabSet } from '../ui/tab-set.tsx';

// The page's tabs in their order, with their numbers in the ids of the page's elements.
export const BELOW_RECORDING = { summary: 0, snippets: 2, submittals: 3 };
export const BESIDE_RECORDING = {
  intelligence: 0,
  notes: 1,
  transcript: 2,
  fields: 4,
  documents: 3,
  attachments: 5,
};
/** In a narrow window, all of them stand below the recording. */
export const NARROW = {
  summary: 0,
  transcript: 1,
  snippets: 2,
  submittals: 3,
  intelligence: 4,
  notes: 5,
  fields: 7,
  documents: 6,
  attachments: 8,
};

export type TabBelow = keyof typeof BELOW_RECORDING;
export type TabBeside = keyof typeof BESIDE_RECORDING;
export type TabName = keyof typeof NARROW;

export const isBeside = (name: TabName): name is TabBeside => name in BESIDE_RECORDING;

/** Names of the tabs in product analytics. */
export const TRACKED_NAMES: Partial<Record<TabBeside, string>> = {
  intelligence: 'intelligence',
  notes: 'database_notes',
  transcript: 'transcript',
  documents: 'follow_up_material',
  attachments: 'attachments',
};

export type TabContents = Record<TabName, Omit<PageTab, 'index'>>;

interface Props<Name extends TabName> {
  id: string;
  label: string;
  tabs: TabContents;
  numbers: Partial<Record<Name, number>>;
  selected: Name;
  onSelect: (name: Name) => void;
}

/** Those tabs that have a number here, and something to show. */
export function ReviewTabs<Name extends TabName>({
  tabs,
  numbers,
  selected,
  onSelect,
  ...props
}: Props<Name>) {
  const names = (Object.keys(numbers) as Name[]).filter((name) => tabs[name].content);
  return (
    <TabSet
      {...props}
      tabs={names.map((name) => ({ index: numbers[name]!, ...tabs[name] }))}
      selected={numbers[selected]!}
      onSelect={(index) => onSelect(names.find((name) => numbers[name] === index)!)}
    />
  );
}
