import { MenuItem, Select } from '@mui/material';
import { LineChart } from '@mui/x-charts/LineChart';
import { useMemo, useState } from 'react';
import type { AnalyticsDay } from './analytics.ts';
import {
  CHART_HEIGHT,
  CHART_MARGIN,
  CHART_SLOTS,
  ChartCard,
  ChartPlot,
  useDayAxes,
  useTappedDay,
} from './chart-card.tsx';
import { buildCallsCsvRows, buildCsvFilename } from './csv.ts';
import { CsvDownloadButton } from './csv-download-button.tsx';
import { isLongWindow } from './figures.ts';
import { Legend, LegendEntry } from './legend.tsx';
import { dataKeys, LINES, type Line } from './lines.ts';

interface Props {
  /** Calls on all shown days together. */
  totalCalls: number;
  graphData: AnalyticsDay[];
  teamName: string | undefined;
}

/** Chart of the calls on each day, with a line for each source. */
export function CallGraph({ totalCalls, graphData, teamName }: Props) {
  const [chosen, setChosen] = useState<Line>();
  const [shownKeys, setShownKeys] = useState(dataKeys);
  const lines = LINES.filter(({ dataKey }) => shownKeys.includes(dataKey));
  const headline = chosen ? graphData.reduce((sum, day) => sum + chosen.countOf(day), 0) : totalCalls;

  const choose = (dataKey: string) => {
    setChosen(LINES.find((line) => line.dataKey === dataKey));
    setShownKeys(dataKey === 'total' ? dataKeys : [dataKey]);
  };
  const hide = (dataKey: string) => {
    if (shownKeys.length > 1) setShownKeys(shownKeys.filter((key) => key !== dataKey));
  };

  return (
    <ChartCard
      title="Total Calls"
      total={headline}
      actions={
        <>
          <CsvDownloadButton
            data={buildCallsCsvRows(graphData)}
            filename={`${buildCsvFilename(teamName, 'Total Calls')}.csv`}
          />
          <Select size="small" value={chosen?.dataKey ?? 'total'} inputProps={{ 'aria-label': 'Source' }}>
            {LINES.map(({ dataKey, label }) => (
              // On each press, also when chosen already: "Total" brings hidden lines back.
              <MenuItem key={dataKey} value={dataKey} onClick={() => choose(dataKey)}>
                {label}
              </MenuItem>
            ))}
          </Select>
        </>
      }
    >
      <ChartPlot label="Calls">
        <Plot days={graphData} lines={lines} />
      </ChartPlot>
      <Legend>
        {lines.map(({ dataKey, label, stroke }) => (
          <LegendEntry key={dataKey} label={label} color={stroke} onClick={() => hide(dataKey)} />
        ))}
      </Legend>
    </ChartCard>
  );
}

function Plot({ days, lines }: { days: AnalyticsDay[]; lines: Line[] }) {
  const series = useMemo(
    () =>
      lines.map(({ dataKey, label, stroke, countOf }) => ({
        id: dataKey,
        label,
        color: stroke,
        data: days.map(countOf),
        // A curve can't be told from straight lines when days are narrower than a pixel, but takes much longer.
        curve: isLongWindow(days) ? ('linear' as const) : ('monotoneX' as const),
        shape: 'circle' as const,
        // A single day makes no line, so it gets a mark.
        showMark: days.length === 1,
        valueFormatter: (value: number | null) => `${value} calls`,
      })),
    [days, lines],
  );
  const highest = series.reduce((most, { data }) => data.reduce((a, b) => Math.max(a, b), most), 0);
  const axes = useDayAxes(days, highest);
  return (
    <LineChart
      {...useTappedDay()}
      height={CHART_HEIGHT}
      series={series}
      xAxis={[{ ...axes.day, scaleType: 'point' }]}
      yAxis={[axes.value]}
      grid={{ horizontal: true }}
      hideLegend
      skipAnimation
      margin={CHART_MARGIN}
      slotProps={CHART_SLOTS}
    />
  );
}
