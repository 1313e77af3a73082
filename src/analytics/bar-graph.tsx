import { useTheme } from '@mui/material/styles';
import { BarChart, type BarProps } from '@mui/x-charts/BarChart';
import { useMemo } from 'react';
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
import { buildCsvFilename, buildTimeCsvRows } from './csv.ts';
import { CsvDownloadButton } from './csv-download-button.tsx';
import { toMinutes } from './figures.ts';
import { Legend, LegendEntry } from './legend.tsx';

interface Props {
  /** Minutes of the whole window. The days' own minutes are each rounded down, so they may add up to less. */
  totalMinutes: number;
  graphData: AnalyticsDay[];
  teamName: string | undefined;
}

/** Chart of the minutes talked on each day. */
export function BarGraph({ totalMinutes, graphData, teamName }: Props) {
  const { palette } = useTheme();
  const minutes = useMemo(
    () => graphData.map(({ totalTimeOnMeetings }) => toMinutes(totalTimeOnMeetings)),
    [graphData],
  );
  const highest = minutes.reduce((a, b) => Math.max(a, b), 0);
  const axes = useDayAxes(graphData, highest);
  return (
    <ChartCard
      title="Total Minutes"
      total={totalMinutes}
      actions={
        <CsvDownloadButton
          data={buildTimeCsvRows(graphData)}
          filename={`${buildCsvFilename(teamName, 'Total Minutes')}.csv`}
        />
      }
    >
      <ChartPlot label="Minutes">
        <BarChart
          {...useTappedDay()}
          height={CHART_HEIGHT}
          series={[
            {
              label: 'Total Time',
              data: minutes,
              color: palette.primary.main,
              valueFormatter: (value) => `${value} minutes`,
            },
          ]}
          xAxis={[{ ...axes.day, scaleType: 'band' }]}
          yAxis={[axes.value]}
          grid={{ horizontal: true }}
          renderer={graphData.length > MANY_DAYS ? 'svg-batch' : 'svg-single'}
          borderRadius={graphData.length > MANY_DAYS ? CORNER : 0}
          slots={{ bar: Bar }}
          hideLegend
          skipAnimation
          margin={CHART_MARGIN}
          slotProps={CHART_SLOTS}
        />
      </ChartPlot>
      <Legend>
        <LegendEntry label="Total Time Per Day" color={palette.primary.main} />
      </Legend>
    </ChartCard>
  );
}

/** Number of days above which all bars are drawn as one shape; they are narrower than `WIDEST_BAR` then anyway. */
const MANY_DAYS = 60;

const WIDEST_BAR = 32;
const CORNER = 4;

/** Bar in the middle of its day, with round corners at its top. */
function Bar({ x, y, width, height, color }: BarProps) {
  const bar = Math.min(width, WIDEST_BAR);
  const corner = Math.min(CORNER, bar / 2, height);
  const left = x + (width - bar) / 2;
  const arc = (dx: number, dy: number) => `a${corner} ${corner} 0 0 1 ${dx} ${dy}`;
  return (
    <path
      fill={color}
      d={`M${left} ${y + height}V${y + corner}${arc(corner, -corner)}h${bar - 2 * corner}${arc(corner, corner)}V${y + height}Z`}
    />
  );
}
