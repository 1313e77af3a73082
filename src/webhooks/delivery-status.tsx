import { StatusChip, type StatusColor } from '../ui/status-chip.tsx';

/** Names of the receiver's answers, by the first digit of the status code. */
const ANSWERS: Record<string, { title: string; color: StatusColor }> = {
  2: { title: 'Success', color: 'green' },
  4: { title: 'Client Error', color: 'gold' },
  5: { title: 'Server Error', color: 'red' },
};

export function DeliveryStatus({ status }: { status: number | null | undefined }) {
  if (!status) return <StatusChip label="Pending" color="grey" hasDot />;
  const { title, color } = ANSWERS[String(status).charAt(0)] ?? { title: 'Error', color: 'grey' as const };
  return <StatusChip label={`${title} (HTTP ${status})`} color={color} hasDot />;
}
