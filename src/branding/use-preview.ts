import { useEffect, useMemo, useState } from 'react';
import { useAlertContext } from '../ui/alerts.tsx';
import { Logger } from '../ui/logger.ts';
import { type DocumentBrandingConfig, getDocumentBrandingPreview } from './branding.ts';
import { toSmallerPicture } from './smaller-picture.ts';

/** Pause after the last change, long enough for a word or a drag over the colours. */
const PAUSE_MS = 300;

/**
 * Picture in the size of the preview. The whole one would go to the service and back after each pause in typing, and
 * keep the page busy.
 */
const toPreviewPicture = (address: string | null, width: number) =>
  address && toSmallerPicture(address, width, 100_000);

/** Document with this branding as HTML, read a moment after the last change. Until it comes, the one before stays. */
export function usePreview(teamId: string, branding: DocumentBrandingConfig) {
  const { showAlert } = useAlertContext();
  const [html, setHtml] = useState<string>();
  const [hasFailed, setHasFailed] = useState(false);
  const [attempt, setAttempt] = useState(0);
  const { logoImage, headerImage } = branding.header;
  const logo = useMemo(() => toPreviewPicture(logoImage.value, 360), [logoImage.value]);
  const banner = useMemo(() => toPreviewPicture(headerImage.value, 640), [headerImage.value]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt asks again
  useEffect(() => {
    setHasFailed(false);
    const asked = new AbortController();
    const timer = setTimeout(async () => {
      try {
        const header = {
          ...branding.header,
          logoImage: { ...logoImage, value: await logo },
          headerImage: { ...headerImage, value: await banner },
        };
        const preview = await getDocumentBrandingPreview(teamId, { ...branding, header }, asked.signal);
        if (!asked.signal.aborted) setHtml(preview);
      } catch (error) {
        if (asked.signal.aborted) return;
        Logger.error('Error fetching preview:', error);
        setHasFailed(true);
        showAlert('Error fetching preview:', 'error');
      }
    }, PAUSE_MS);
    return () => {
      clearTimeout(timer);
      asked.abort();
    };
  }, [teamId, branding, showAlert, attempt]);
  return { html, hasFailed, retry: () => setAttempt(attempt + 1) };
}
