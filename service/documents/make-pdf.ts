import { beside } from '../server/beside.ts';

/** Documents as PDFs, made beside the process that answers. */
export const { makePdf } = beside<typeof import('./pdf.ts')>(new URL('./pdf.ts', import.meta.url));
