import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

export function useDeleteSpace(spaceId: string, filter?: string) {
  const { t } = useTranslation();
  const { spaceStore } = useStores();
  const [isDeleting, setDeleting] = useState(false);

  const deleteSpace = async () => {
    const wasLast = !filter && spacesListStore.all.length <= 1;
    setDeleting(true);
    const { error } = await pelQuintApiClient.space.deleteSpace(spaceId);
    setDeleting(false);
    if (spacesListStore.spaceToEdit?.id === spaceId) spacesListStore.setSpaceToEdit(null);
    if (error !== undefined) {
      // The page stays, or nobody would read this.
      showErrorToast(t('admin.spaces.deleteFail'));
      logger.error('Spaces: Could not delete space', { error, case: 'handleDelete space' });
      return;
    }
    // What the client knows of the space it is in goes with the page. The person may have gone on to another one.
    const { space } = spaceStore;
    if (space ? space.id === spaceId : wasLast && !spacesListStore.spaceToEdit) redirectTo('/');
    else await spacesListStore.fetchSpaces(filter);
  };

  return { isDeleting, deleteSpace };
}
