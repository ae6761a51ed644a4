import { useEffect } from 'react';
import { useParams } from 'react-router';
import { settings } from '../../../settings.ts';

/** Hands the browser to the service, which chooses the version of the client that this person gets. */
export default function Canary() {
  const { action = '' } = useParams();
  useEffect(() => location.assign(`${settings.apiOrigin}/v1/users/me/canary/${encodeURIComponent(action)}`), [action]);
  return null;
}
