import { type ReactNode, useEffect, useRef } from 'react';
import type { AnnouncementService } from '../core/announcements.ts';
import { settings } from '../core/settings.ts';

/** Object of the announcement service. Until its script has come, it keeps what the script is to show. */
function announcementService(): AnnouncementService {
  if (!window.announcekit) {
    const queue: object[] = [];
    window.announcekit = { queue, push: (widget) => queue.push(widget) };
    const script = document.createElement('script');
    script.async = true;
    script.src = 'https://cdn.announcekit.app/widget-v2.js';
    document.head.append(script);
  }
  return window.announcekit;
}

interface AnnounceKitProps {
  /** What the service learns of the member. A change brings a new widget. */
  audience: { user: object; data: object };
  children: ReactNode;
}

/** Element that opens the announcement service's feed. */
export function AnnounceKit({ audience, children }: AnnounceKitProps) {
  const element = useRef<HTMLDivElement>(null);
  const known = JSON.stringify(audience);
  useEffect(() => {
    let isGone = false;
    let shown: { destroy(): void } | undefined;
    announcementService().push({
      widget: settings.announcementWidgetUrl,
      selector: element.current,
      version: 2,
      framework: 'react',
      boosters: true,
      ...JSON.parse(known),
      onInit: (widget: { destroy(): void }) => {
        if (isGone) widget.destroy();
        else shown = widget;
      },
    });
    return () => {
      isGone = true;
      shown?.destroy();
    };
  }, [known]);
  return (
    <div ref={element} style={{ display: 'inline' }}>
      {children}
    </div>
  );
}
