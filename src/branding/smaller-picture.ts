import { Logger } from '../ui/logger.ts';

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

/** Makes a picture at most this wide if its data address is longer than `longest`. Drawings stay as they are. */
export async function toSmallerPicture(address: string, width: number, longest: number): Promise<string> {
  if (address.length <= longest || address.startsWith('data:image/svg')) return address;
  return shrink(address, width).catch((error) => {
    Logger.error(error);
    return address;
  });
}
