import { isSameDay } from 'date-fns/isSameDay';
import { startOfDay } from 'date-fns/startOfDay';
import { useEffect, useState } from 'react';

/** The start of the current day. The application stays open for weeks, so it moves on after midnight. */
export function useToday(): Date {
  const [today, setToday] = useState(() => startOfDay(new Date()));
  useEffect(() => {
    // Looks at the clock now and then: one long timer drifts, and a sleeping computer stops it.
    const timer = setInterval(() => {
      setToday((day) => (isSameDay(day, new Date()) ? day : startOfDay(new Date())));
    }, 30_000);
    return () => clearInterval(timer);
  }, []);
  return today;
}
