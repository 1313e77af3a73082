import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { ConfirmDialog } from '../ui/confirm-dialog.tsx';
import { ContentPanel } from '../ui/content-panel.tsx';
import { guardHistory } from './history-guard.ts';

/**
 * Asks before a page is left on which something is unsaved: by a link, through the history or by closing it. The
 * page's own ways out go through `ask`, and `dialog` stands somewhere in it.
 */
export function useLeaveQuestion(isUnsaved: boolean, text: ReactNode) {
  const navigate = useNavigate();
  const { pathname, search, state } = useLocation();
  const [leave, setLeave] = useState<() => void>();
  const endGuard = useRef(() => {});
  const ask = (way: () => void) => setLeave(() => way);

  const onHistoryStep = useEffectEvent(() => {
    // The browser shows the other address already.
    navigate({ pathname, search }, { state });
    ask(() => navigate(-1));
  });
  const onClick = useEffectEvent((event: MouseEvent) => {
    const link = event.target instanceof Element && event.target.closest<HTMLAnchorElement>('a[href]');
    const opensElsewhere = event.ctrlKey || event.metaKey || event.shiftKey;
    if (!link || link.target === '_blank' || opensElsewhere) return;
    event.preventDefault();
    event.stopPropagation();
    ask(() => link.click());
  });
  useEffect(() => {
    if (!isUnsaved) return;
    const guard = new AbortController();
    const { signal } = guard;
    signal.addEventListener(
      'abort',
      guardHistory(() => onHistoryStep()),
    );
    addEventListener('beforeunload', (event) => event.preventDefault(), { signal });
    document.addEventListener('click', (event) => onClick(event), { signal, capture: true });
    endGuard.current = () => guard.abort();
    return endGuard.current;
  }, [isUnsaved]);

  const confirm = () => {
    endGuard.current();
    leave?.();
  };
  const dialog = leave && (
    <ConfirmDialog title="Are You Sure?" onClose={() => setLeave(undefined)} onConfirm={confirm}>
      <ContentPanel color="warning" title="Attention!">
        {text}
      </ContentPanel>
    </ConfirmDialog>
  );
  return { ask, dialog };
}
