import { useEffect, useEffectEvent, useState } from 'react';

interface Poll {
  /** Milliseconds between the end of one check and the next. */
  interval: number;
  /** Milliseconds until it gives up. */
  timeout: number;
  /** Checks once. After a failure it checks again. */
  isThere: () => Promise<boolean>;
  onSuccess: () => void;
  onTimeout: () => void;
}

/** Checks repeatedly for something that happens elsewhere. Ends silently when the screen closes. */
export function usePoll({ interval, timeout, ...poll }: Poll) {
  const [isPolling, setIsPolling] = useState(false);
  const isThere = useEffectEvent(poll.isThere);
  const end = useEffectEvent((isFound: boolean) => {
    setIsPolling(false);
    if (isFound) poll.onSuccess();
    else poll.onTimeout();
  });

  useEffect(() => {
    if (!isPolling) return;
    let isOver = false;
    let next: ReturnType<typeof setTimeout>;
    const finish = (isFound: boolean) => {
      if (isOver) return;
      isOver = true;
      clearTimeout(next);
      end(isFound);
    };
    const look = async () => {
      if (await isThere().catch(() => false)) finish(true);
      else if (!isOver) next = setTimeout(look, interval);
    };
    const limit = setTimeout(() => finish(false), timeout);
    void look();
    return () => {
      isOver = true;
      clearTimeout(limit);
      clearTimeout(next);
    };
  }, [isPolling, interval, timeout]);

  return { isPolling, start: () => setIsPolling(true) };
}
