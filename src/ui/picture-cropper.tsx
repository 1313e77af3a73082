import { Box, Slider, Stack } from '@mui/material';
import { type Ref, useState } from 'react';
import Cropper, { type Area } from 'react-easy-crop';
import { useAlertContext } from './alerts.tsx';
import { AppIcon } from './app-icon.tsx';
import { toDataAddress } from './data-address.ts';

/** A part of a picture in its own pixels. */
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
  /** Its `click` opens the system's file picker. */
  ref: Ref<HTMLInputElement>;
  onChoose: (picture: HTMLImageElement) => void;
}

/** Takes a picture of at most 2 MB. Of any other file an alert tells what is wrong with it. */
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
        // The same file can be chosen again.
        target.value = '';
      }}
    />
  );
}

/** Width by height of the ground on which the picture lies. */
const GROUND = 16 / 10;

interface CropperProps {
  picture: HTMLImageElement;
  /** Width by height of what is cut out; a square unless told. */
  aspect?: number;
  /** Shows a circle in the square, for pictures that are shown as one. */
  isRound?: boolean;
  /** Receives the framed part in the picture's own pixels: at first the largest one, then after each change. */
  onCrop: (area: PictureArea) => void;
}

/** A picture that is moved and zoomed under a frame. It is as wide as its place. */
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
          // All of the picture is seen, however small it is, so that the frame can hold as much of it as possible.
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

/** Cuts a part out of a picture, pixel by pixel, as a PNG file. */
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
