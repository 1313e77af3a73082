import { createContext, use } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { type CsvRow, downloadCsv } from './csv.ts';

/** Whether the shown figures still belong to the earlier filters. They can't be taken along, since no file tells that. */
export const OutdatedContext = createContext(false);

interface Props {
  data: CsvRow[];
  filename: string;
  tooltipTitle?: string;
}

export function CsvDownloadButton({ data, filename, tooltipTitle = 'Download CSV' }: Props) {
  const isOutdated = use(OutdatedContext);
  return (
    <IconButtonTooltip
      size="small"
      title={tooltipTitle}
      disabled={isOutdated}
      onClick={() => downloadCsv(data, filename)}
    >
      <AppIcon icon="material-symbols:download" />
    </IconButtonTooltip>
  );
}
