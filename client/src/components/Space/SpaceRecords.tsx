import { observer } from 'mobx-react-lite';
import { useContext, useEffect } from 'react';
import { useNavigate, useParams } from 'react-router';
import { useTranslation } from '../../locales/useTranslation.ts';
import { useStores } from '../../modules/Root/StoresContext.ts';
import { AppRoute } from '../../modules/Shared/routes.ts';
import { PlaceholderDialog } from '../PlaceholderPage/PlaceholderDialog.tsx';
import { RoutePattern } from '../Routes/RoutePattern.ts';

/** The recordings of the space or of one room, over the page, while the address says so. */
export const SpaceRecords = observer(() => {
  const { t } = useTranslation();
  const { uiStore, spaceStore } = useStores();
  const isOfRoom = useContext(RoutePattern) === AppRoute.RoomRecords;
  const { spaceId, action } = useParams();
  const navigate = useNavigate();
  const { isCompact, isSpaceRecordsDialogOpen } = uiStore;

  const isAsked = action === 'records' && Boolean(spaceId);
  useEffect(() => {
    if (!isAsked) return;
    if (isCompact) void navigate(`/space/${spaceId}`, { replace: true });
    else uiStore.setIsSpaceRecordsDialogOpen(true);
    return () => uiStore.setIsSpaceRecordsDialogOpen(false);
  }, [isAsked, isCompact, spaceId, navigate, uiStore]);

  if (!isSpaceRecordsDialogOpen && !isOfRoom) return null;
  return (
    <PlaceholderDialog
      name={t('records.title')}
      onClose={() => void navigate(`/space/${spaceStore.space?.id}`, { replace: true })}
    />
  );
});
