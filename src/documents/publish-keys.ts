/** Integration keys of the applicant-tracking systems that accept documents. */
export const DOCUMENT_PUBLISH_KEYS = [
  'bullhorn',
  'clockwork',
  'colleague',
  'ezekia',
  'firefish',
  'hubspot',
  'jobin',
  'loxo',
  'pcRecruiter',
  'recruiterFlow',
  'topEchelon',
  'trackerRms',
];
