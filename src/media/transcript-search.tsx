import { IconButton, InputAdornment, TextField } from '@mui/material';
import { AppIcon } from '../ui/app-icon.tsx';

interface Props {
  searchTerm: string;
  placeholder: string;
  onSearch: (term: string) => void;
  onPrevious: () => void;
  onNext: () => void;
}

export function Searchbar({ searchTerm, placeholder, onSearch, onPrevious, onNext }: Props) {
  return (
    <TextField
      fullWidth
      type="search"
      placeholder={placeholder}
      value={searchTerm}
      onChange={(event) => onSearch(event.target.value)}
      onKeyDown={({ key, shiftKey }) => key === 'Enter' && (shiftKey ? onPrevious() : onNext())}
      slotProps={{
        htmlInput: { 'aria-label': placeholder },
        input: {
          startAdornment: (
            <InputAdornment position="start">
              <AppIcon icon="mdi:search" />
            </InputAdornment>
          ),
          endAdornment: (
            <InputAdornment position="end">
              <IconButton size="small" color="grey" aria-label="Previous match" onClick={onPrevious}>
                <AppIcon icon="mdi:arrow-up" />
              </IconButton>
              <IconButton size="small" color="grey" aria-label="Next match" onClick={onNext}>
                <AppIcon icon="mdi:arrow-down" />
              </IconButton>
            </InputAdornment>
          ),
        },
      }}
      sx={{
        '& .MuiOutlinedInput-root': { height: 40, borderRadius: 5, bgcolor: 'background.default' },
        '& .MuiOutlinedInput-notchedOutline': { border: 'none' },
        '& input::-webkit-search-cancel-button': { display: 'none' },
      }}
    />
  );
}
