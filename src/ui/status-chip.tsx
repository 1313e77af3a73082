import { Box, Chip } from '@mui/material';

const COLORS = {
  green: { bgcolor: 'greenBase.96', borderColor: 'greenBase.30', color: 'greenBase.20' },
  gold: { bgcolor: 'goldBase.96', borderColor: 'goldBase.30', color: 'goldBase.10' },
  red: { bgcolor: 'redBase.96', borderColor: 'redBase.30', color: 'redBase.30' },
  grey: { bgcolor: 'greyBase.96', borderColor: 'grey.main', color: 'greyBase.40' },
};

export type StatusColor = keyof typeof COLORS;

interface Props {
  label: string;
  color: StatusColor;
  hasDot?: boolean;
}

/** Coloured chip with a state. */
export const StatusChip = ({ label, color, hasDot = color !== 'grey' }: Props) => (
  <Chip
    variant="outlined"
    label={label}
    icon={
      hasDot ? (
        <Box component="span" sx={{ width: 6, height: 6, borderRadius: 1, bgcolor: 'currentcolor' }} />
      ) : undefined
    }
    sx={{ ...COLORS[color], '& .MuiChip-icon': { color: 'inherit' } }}
  />
);
