import { useEffect, useRef } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { appRoutes } from '../core/app-routes.ts';
import { PageSpinner } from '../core/guards.tsx';
import { useAlertContext } from '../ui/alerts.tsx';
import { verifyMagicLink } from './sessions.ts';

/** The page that a mailed login link opens: turns the link's token into a session. */
export function MagicLinkHandler() {
  const { showAlert } = useAlertContext();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const token = query.get('token') ?? '';
  /** The token that was sent. It works only once, so it must never be sent twice. */
  const sent = useRef<string>(undefined);

  useEffect(() => {
    if (sent.current === token) return;
    sent.current = token;
    const signIn = async () => {
      try {
        // A mail program may have cut the link.
        if (!token) throw new Error('invalid_or_expired_otp');
        await verifyMagicLink(token);
        navigate(appRoutes.dashboard, { replace: true });
      } catch (error) {
        navigate(appRoutes.login, { replace: true });
        showAlert(formatErrorMessage(error), 'error');
      }
    };
    signIn();
  }, [token, navigate, showAlert]);

  return <PageSpinner />;
}
