import { AppIcon } from '../ui/app-icon.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { type CsvRow, downloadCsv } from './csv.ts';

interface Props {
  data: CsvRow[];
  filename: string;
  tooltipTitle?: string;
}

export function CsvDownloadButton({ data, filename, tooltipTitle = 'Download CSV' }: Props) {
  return (
    <IconButtonTooltip size="small" title={tooltipTitle} onClick={() => downloadCsv(data, filename)}>
      <AppIcon icon="material-symbols:download" />
    </IconButtonTooltip>
  );
}
