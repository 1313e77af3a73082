import { BouncingDots } from '../ui/bouncing-dots.tsx';

export const TypingIndicator = () => <BouncingDots size={6} color="primary.main" cycle={1} step={0.1} />;
