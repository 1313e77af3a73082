import Dialog from '@mui/material/Dialog';
import { styled } from '@mui/material/styles';

/** Stands near the top of the window, so that it does not jump when its content grows. */
export const StyledDialog = styled(Dialog)(({ theme }) => ({
  '& .MuiDialog-container': { alignItems: 'flex-start' },
  '& .MuiDialogContent-root': { paddingBlock: 16 },
  '& .MuiDialog-paper': {
    marginTop: 96,
    maxHeight: 'calc(100% - 128px)',
    minWidth: 600,
    [theme.breakpoints.down('md')]: { minWidth: 300 },
    [theme.breakpoints.down('sm')]: { maxWidth: 'calc(100% - 32px)' },
  },
}));
