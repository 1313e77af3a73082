import type { IconName } from '../ui/app-icon.tsx';

interface PrivacyContent {
  tooltip: string;
  /** Explanation before a finished meeting is changed. */
  dialogContent: string;
  buttonLabel: string;
  icon: IconName;
  menuEntry: string;
}

const PRIVATE: PrivacyContent = {
  tooltip: 'This meeting is private, only you can view it. ATS sync for this meeting is paused.',
  dialogContent:
    "Changing this meeting's privacy setting allows your teammates to view the full meeting. We will also update notes to your ATS.",
  buttonLabel: 'Private Meeting',
  icon: 'material-symbols:lock',
  menuEntry: 'Private',
};
const PUBLIC: PrivacyContent = {
  tooltip:
    "This meeting is visible team-wide. Anyone with access can view it, and we'll sync notes to the ATS automatically where possible.",
  dialogContent:
    "Making this meeting private means only you can see this meeting. Others on your team won't be able to see it. We will do our best to update any notes already sync'ed with your ATS, but we cannot guarantee it.",
  buttonLabel: 'Make Meeting Private',
  icon: 'mdi:unlocked-variant-outline',
  menuEntry: 'Non-Private',
};

/** Texts and icon of a meeting that is private, or isn't. */
export const getPrivacyContent = (isPrivate: boolean) => (isPrivate ? PRIVATE : PUBLIC);
