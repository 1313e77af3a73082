import { Button, type ButtonProps, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { AppIcon } from '../../ui/app-icon.tsx';

/** Explanation of a list's purpose, shown while the list is empty. */
export function ListIntro({ title, children }: { title: string; children: ReactNode }) {
  return (
    <Stack sx={{ gap: 1, pr: { md: 2 }, color: 'text.secondary' }}>
      <Typography sx={{ fontWeight: 700 }}>{title}</Typography>
      <Typography>{children}</Typography>
    </Stack>
  );
}

export function AddButton(button: ButtonProps) {
  return (
    <Button fullWidth variant="outlined" color="grey" startIcon={<AppIcon icon="mdi:plus" />} {...button} />
  );
}

export function GenerateButton({ onClick }: { onClick: () => void }) {
  return (
    <Button size="small" startIcon={<AppIcon icon="mdi:sparkles" />} onClick={onClick}>
      Generate
    </Button>
  );
}

interface CardFootProps {
  removeLabel: string;
  onRemove: () => void;
  children?: ReactNode;
}

export function CardFoot({ removeLabel, onRemove, children }: CardFootProps) {
  return (
    <Stack
      direction="row"
      sx={{ flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', gap: 1, mt: 2 }}
    >
      {children}
      <Button size="small" color="error" onClick={onRemove} sx={{ ml: 'auto' }}>
        {removeLabel}
      </Button>
    </Stack>
  );
}
