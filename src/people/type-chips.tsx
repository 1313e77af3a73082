import { Chip, type ChipProps } from '@mui/material';
import { capitalizeFirstLetter } from '../ui/text.ts';

const TYPE_CHIP_COLOR = new Map<string, ChipProps['color']>([
  ['candidate', 'primary'],
  ['contact', 'info'],
  ['client', 'success'],
]);

export const getTypeColor = (type: string) => TYPE_CHIP_COLOR.get(type) ?? 'default';

export const TypeChips = ({ types }: { types: string[] }) =>
  types.map((type) => (
    <Chip
      key={type}
      size="small"
      variant="outlined"
      color={getTypeColor(type)}
      label={capitalizeFirstLetter(type)}
    />
  ));
