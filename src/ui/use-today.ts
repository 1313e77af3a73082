import { isSameDay } from 'date-fns/isSameDay';
import { startOfDay } from 'date-fns/startOfDay';
import { useEffect, useState } from 'react';

/** Start of the current day, updated after midnight, since the application stays open for weeks. */
export function useToday(): Date {
  const [today, setToday] = useState(() => startOfDay(new Date()));
  useEffect(() => {
    // Checks the clock regularly, because a single long timer would stop while the computer sleeps.
    const timer = setInterval(() => {
      setToday((day) => (isSameDay(day, new Date()) ? day : startOfDay(new Date())));
    }, 30_000);
    return () => clearInterval(timer);
  }, []);
  return today;
}
