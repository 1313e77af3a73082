import { Card, Skeleton, Stack, Typography } from '@mui/material';
import { useTheme } from '@mui/material/styles';
import useMediaQuery from '@mui/material/useMediaQuery';
import type { AxisItemIdentifier } from '@mui/x-charts/models';
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { formatValueToLocaleString } from '../ui/numbers.ts';
import type { AnalyticsDay } from './analytics.ts';
import { formatDay, formatDayOfYear, formatMonth, isLongWindow } from './figures.ts';

export const CHART_HEIGHT = 230;
/** Room at the right for the last day's label, which reaches beyond its point. */
export const CHART_MARGIN = { left: 0, right: 24, top: 8, bottom: 0 };

/** Has the tooltip drawn over the whole page. Within its card, the next one would cover the latest days' numbers. */
export const CHART_SLOTS = { tooltip: { container: document.body } };

const DAY_AXIS = 'day';

/**
 * Props of a chart that shows a tapped day's numbers until the next tap anywhere. By itself, the library shows them only
 * as long as a finger rests there.
 */
export function useTappedDay() {
  const hasPointer = useMediaQuery('(hover: hover)', { noSsr: true });
  const [shown, setShown] = useState<AxisItemIdentifier[]>([]);
  const isShown = shown.length > 0;
  useEffect(() => {
    if (!isShown) return;
    const hide = () => setShown([]);
    addEventListener('pointerdown', hide, { capture: true });
    return () => removeEventListener('pointerdown', hide, { capture: true });
  }, [isShown]);
  if (hasPointer) return {};
  return {
    tooltipAxis: shown,
    onAxisClick: (_: unknown, day: { dataIndex: number } | null) =>
      setShown(day ? [{ axisId: DAY_AXIS, dataIndex: day.dataIndex }] : []),
  };
}

const LABEL_WIDTH = 64;
const DIGIT_WIDTH = 8;

interface Props {
  title: string;
  /** Absent while loading. */
  total?: number;
  /** Buttons at the chart's right. */
  actions?: ReactNode;
  children: ReactNode;
}

/** Card with a total above its chart. */
export function ChartCard({ title, total, actions, children }: Props) {
  return (
    <Card
      role="region"
      aria-label={title}
      sx={{
        p: 2,
        minWidth: 0,
        minHeight: 400,
        // The library marks only a day, once an arrow key has led to it.
        '& .MuiChartsSurface-root:has(:focus-visible)': {
          outline: '2px solid',
          outlineColor: 'primary.main',
          outlineOffset: 4,
          borderRadius: 0.5,
        },
      }}
    >
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1, mb: 3 }}>
        <div style={{ flexGrow: 1 }}>
          <Typography variant="body2" color="textSecondary">
            {title}
          </Typography>
          <Typography variant="h2" component="p">
            {total === undefined ? <Skeleton width={120} /> : formatValueToLocaleString(total)}
          </Typography>
        </div>
        {actions}
      </Stack>
      {children}
    </Card>
  );
}

/**
 * Place of a chart, in which the arrow keys lead from day to day, and screen readers tell each. They leave these keys to the page
 * only within an application.
 */
export const ChartPlot = ({ label, children }: { label: string; children: ReactNode }) => (
  <div role="application" aria-label={`${label}: the arrow keys tell each day`}>
    {children}
  </div>
);

export const ChartSkeleton = ({ title }: { title: string }) => (
  <ChartCard title={title}>
    <Skeleton variant="rounded" height={CHART_HEIGHT} />
  </ChartCard>
);

/** Axes of a chart over days: without lines or ticks, and with only as many labels as there is room for. */
export function useDayAxes(days: AnalyticsDay[], highest: number) {
  const { palette } = useTheme();
  return useMemo(() => {
    const isLong = isLongWindow(days);
    const [format, formatTick] = isLong ? [formatDayOfYear, formatMonth] : [formatDay, formatDay];
    const quiet = {
      disableLine: true,
      disableTicks: true,
      tickLabelStyle: { fill: palette.text.secondary, fontSize: 12 },
    };
    return {
      day: {
        ...quiet,
        id: DAY_AXIS,
        data: days.map(({ date }) => date),
        valueFormatter: (date: string, { location }: { location: string }) =>
          location === 'tooltip' ? `Date: ${format(date)}` : formatTick(date),
        tickSpacing: LABEL_WIDTH,
      },
      value: {
        ...quiet,
        min: 0,
        // Without any calls the axis would have no length.
        max: highest > 0 ? undefined : 1,
        tickMinStep: 1,
        // The topmost label can have one digit more than the highest value.
        width: 16 + DIGIT_WIDTH * Math.ceil(highest * 1.5).toLocaleString().length,
      },
    };
  }, [days, highest, palette]);
}
