type IllustrationName =
  | 'empty-day'
  | 'empty-table'
  | 'illustration_404'
  | 'magic-link'
  | 'no-files'
  | 'no-meetings'
  | 'sign-in-background'
  | 'sign-in-main'
  | 'signed-in';

/** Address of a picture in `public/static/illustrations`. */
export const getIllustration = (name: IllustrationName) =>
  `${import.meta.env.BASE_URL}static/illustrations/${name}.svg`;
