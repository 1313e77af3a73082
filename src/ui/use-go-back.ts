import { useNavigate } from 'react-router';
import { ignoreSecondPress } from './second-press.ts';

/** Function that leads one step back, also on a double click. */
export function useGoBack(): () => void {
  const navigate = useNavigate();
  return () => {
    ignoreSecondPress();
    navigate(-1);
  };
}
