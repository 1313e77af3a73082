import { Logger } from '../ui/logger.ts';

/** Length of a data address that is quickly sent. */
const SHORT = 100_000;

async function shrink(address: string, width: number): Promise<string> {
  const picture = new Image();
  picture.src = address;
  await picture.decode();
  const scale = Math.min(1, width / picture.naturalWidth);
  const canvas = document.createElement('canvas');
  canvas.width = picture.naturalWidth * scale;
  canvas.height = picture.naturalHeight * scale;
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL(/^data:(image\/jpeg)/.exec(address)?.[1]);
}

/**
 * Picture in the size of the preview. The whole one would go to the service and back after each pause in typing, and
 * keep the page busy.
 */
export async function toPreviewPicture(address: string | null, width: number): Promise<string | null> {
  if (!address || address.length < SHORT || address.startsWith('data:image/svg')) return address;
  return shrink(address, width).catch((error) => {
    Logger.error(error);
    return address;
  });
}
