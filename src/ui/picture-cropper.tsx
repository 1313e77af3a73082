import { Box, Slider, Stack } from '@mui/material';
import { type Ref, useState } from 'react';
import Cropper, { type Area } from 'react-easy-crop';
import { useAlertContext } from './alerts.tsx';
import { AppIcon } from './app-icon.tsx';
import { toDataAddress } from './data-address.ts';

/** Part of a picture, in the picture's own pixels. */
export type PictureArea = Area;

const LARGEST_FILE = 2_000_000;

async function readPicture(file: File): Promise<HTMLImageElement> {
  if (file.size > LARGEST_FILE) throw new Error('File size must be less than 2MB');
  const picture = new Image();
  picture.src = await toDataAddress(file).catch(() => {
    throw new Error("This file can't be read. Please choose another one.");
  });
  const isPicture = await picture.decode().then(
    () => picture.naturalWidth > 0,
    () => false,
  );
  if (!isPicture) throw new Error('This file is not a picture. Please choose a PNG file.');
  return picture;
}

interface InputProps {
  /** The input; its `click` opens the file picker. */
  ref: Ref<HTMLInputElement>;
  onChoose: (picture: HTMLImageElement) => void;
}

/** File input for a picture of at most 2 MB. For other files an alert tells the reason. */
export function PictureInput({ ref, onChoose }: InputProps) {
  const { showAlert } = useAlertContext();
  const choose = (file: File) =>
    readPicture(file).then(onChoose, (reason: Error) => showAlert(reason.message, 'error'));
  return (
    <input
      ref={ref}
      hidden
      type="file"
      aria-label="Picture"
      accept="image/png"
      onChange={({ target }) => {
        const [file] = target.files ?? [];
        if (file) void choose(file);
        // Lets the same file be chosen again.
        target.value = '';
      }}
    />
  );
}

/** Aspect ratio of the area that shows the picture. */
const GROUND = 16 / 10;

interface CropperProps {
  picture: HTMLImageElement;
  /** Aspect ratio of the cropped part; by default a square. */
  aspect?: number;
  /** Shows a round frame, for pictures that are shown round. */
  isRound?: boolean;
  /** Called with the framed part: at first the largest possible one, then after each change. */
  onCrop: (area: PictureArea) => void;
}

/** Picture that can be moved and zoomed under a frame. It takes the full width of its place. */
export function PictureCropper({ picture, aspect = 1, isRound = false, onCrop }: CropperProps) {
  const [position, setPosition] = useState({ x: 0, y: 0 });
  const [zoom, setZoom] = useState(1);
  const isWide = picture.naturalWidth / picture.naturalHeight > GROUND;
  return (
    <Stack sx={{ gap: 2 }}>
      <Box
        sx={{
          position: 'relative',
          aspectRatio: GROUND,
          borderRadius: 1,
          overflow: 'hidden',
          bgcolor: 'grey.lightest',
        }}
      >
        <Cropper
          image={picture.src}
          aspect={aspect}
          cropShape={isRound ? 'round' : 'rect'}
          // Fits even a small picture to the area, so that the frame can include as much of it as possible.
          objectFit={isWide ? 'horizontal-cover' : 'vertical-cover'}
          showGrid={false}
          crop={position}
          zoom={zoom}
          maxZoom={3}
          onCropChange={setPosition}
          onZoomChange={setZoom}
          onCropComplete={(_, area) => onCrop(area)}
        />
      </Box>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 2, px: 1 }}>
        <AppIcon icon="mdi:minus" />
        <Slider
          aria-label="Zoom"
          size="small"
          min={1}
          max={3}
          step={0.1}
          value={zoom}
          onChange={(_, value) => setZoom(value as number)}
        />
        <AppIcon icon="mdi:plus" />
      </Stack>
    </Stack>
  );
}

/** Returns a part of a picture as a PNG file, in the original resolution. */
export async function getCroppedImg(
  picture: HTMLImageElement,
  { x, y, width, height }: PictureArea,
): Promise<Blob> {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  canvas.getContext('2d')?.drawImage(picture, x, y, width, height, 0, 0, width, height);
  const file = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'));
  if (!file) throw new Error('This picture is too large. Please choose a smaller one.');
  return file;
}
