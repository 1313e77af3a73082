import { PERMISSION_TOOLTIP } from '../core/permissions.tsx';

/** The reason why a meeting can't have new snippets; undefined when it can. */
export function whyNoSnippets(isPrivate: boolean, readOnly: boolean): string | undefined {
  if (readOnly) return PERMISSION_TOOLTIP;
  return isPrivate
    ? "You can't create snippets for a private meeting. To create a submittal, please change the meeting privacy setting first."
    : undefined;
}
