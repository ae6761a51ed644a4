/*
 * Builds the trail of links in the header from the current route pattern and the loaded space. A
 * page without a trail gets no nav element at all.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useContext } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { RoutePattern } from '../../App/Routes/RoutePattern.ts';
import { Breadcrumbs } from './Breadcrumbs.tsx';

/** Where the page stands among the person's spaces. */
export const Navigation = observer(() => {
  const trail = useTrail();
  if (!trail.length) return null;
  return (
    <nav id="back-to-spaces" data-stats="ui_rooms_back_to_spaces" style={{ minWidth: 0, maxWidth: '100%' }}>
      <Breadcrumbs>{trail}</Breadcrumbs>
    </nav>
  );
});

function useTrail(): ReactNode[] {
  const { t } = useTranslation();
  const { space } = useStores().spaceStore;
  // The pattern, not the address, so it can be compared with AppRoute directly, whatever the
  // parameters are.
  const route = useContext(RoutePattern);

  const spaces = (
    <Link key="spaces" id="back-to-spaces-link" to="/" data-stats="ui_rooms_back_to_spaces">
      {t('admin.spaces.title')}
    </Link>
  );
  // Reads "/space/undefined" without a space; the checks below return before it is used in that
  // case.
  const spacePage = `/space/${space?.id}`;
  const isPlansPage = route === AppRoute.Plans;

  // The plans page can be opened without a space, so this comes before the check for a name.
  if (!space?.id && isPlansPage) return [spaces, t('payment.planTitle')];
  if (!space?.name) return [];
  if (!space.id || route === AppRoute.Root) return [spaces];
  if (isPlansPage) {
    const rooms = (
      <Link key="rooms" id="back-to-rooms" to={spacePage}>
        {t('common.rooms')}
      </Link>
    );
    return [rooms, t('payment.planTitle')];
  }
  // For a space named Physics this gives the link to all spaces, then Physics as plain text.
  if (route === AppRoute.Space || route === AppRoute.Playbacks) return [spaces, space.name];
  if (route === AppRoute.PlaybackEdit || route === AppRoute.PlaybackSessions) {
    const playbacks = (
      <Link key="playbacks" id="playbacks-link" to={`${spacePage}/playbacks`}>
        {t('admin.playbacks.playbacks')}
      </Link>
    );
    // The space's name comes last, after the link to its playbacks.
    return [spaces, playbacks, space.name];
  }
  return [];
}
