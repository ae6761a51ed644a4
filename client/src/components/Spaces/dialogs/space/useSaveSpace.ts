import { useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import type { SpaceInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getChangedFields, isShallowDifferent } from '#shared/records.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { showErrorToast, showSuccessToast } from '#ui-kit/toasts.tsx';

/** Saves what was entered for a space and closes its dialog. After a failure the dialog stays as it is. */
export function useSaveSpace(space: SpaceInfo, filter?: string) {
  const { t } = useTranslation();
  const { spaceStore, uiStore, rootStore } = useStores();
  const [isSaving, setSaving] = useState(false);
  /** A new space that was made but not filled: saving again must not make a second one. */
  const madeId = useRef('');

  const create = async (name: string): Promise<string | undefined> => {
    const { data, error } = await pelQuintApiClient.space.createSpace({ name });
    if (!data) {
      logger.error('Spaces: Could not create space', { error, case: 'handleCreate space' });
      return undefined;
    }
    rootStore.metrics.marketing.trackSpaceCreation(data.id);
    return data.id;
  };

  const update = async (entered: SpaceInfo): Promise<boolean> => {
    const spaceId = space.id || (madeId.current ||= (await create(entered.name)) ?? '');
    if (!spaceId) return false;

    const changed = await mergeWithPresent(space, entered);
    const { name, description, logo, isPublic = false, chatToken = '' } = changed;
    const fields = { name, description: description ?? '', logo: logo ?? undefined, isPublic, chatToken };
    const { error } = await pelQuintApiClient.space.updateSpace({ spaceId, ...fields });
    await spacesListStore.fetchSpaces(filter);
    if (error !== undefined) {
      logger.error('Spaces: Could not update space', { error, case: 'handleSave space' });
      return false;
    }
    if (spaceStore.space?.id === spaceId) spaceStore.setSpaceInfo({ space: { ...changed, ...fields } });
    return true;
  };

  const save = async (edited: SpaceInfo) => {
    // The logo is still being cut.
    if (isSaving || uiStore.imageCropperState) return;
    const entered = { ...edited, name: edited.name.trim(), description: edited.description?.trim() };
    if (!isShallowDifferent(space, entered)) {
      spacesListStore.setSpaceToEdit(null);
      return;
    }
    const { isPublic, id: spaceId } = entered;
    logger.info('Handle save space', { isPublic, spaceId, case: 'handleSave space' });

    setSaving(true);
    const isSaved = await update(entered);
    setSaving(false);
    if (!isSaved) {
      showErrorToast(t('admin.spaces.saveFail'));
      return;
    }
    showSuccessToast(t('admin.spaces.saveSuccess'));
    // The person may have closed it, and opened another one.
    if (spacesListStore.spaceToEdit === space) spacesListStore.setSpaceToEdit(null);
  };

  return { isSaving, save };
}

/** All fields are sent, also those that a colleague has changed since the form was opened: these stay as they are now. */
async function mergeWithPresent(space: SpaceInfo, entered: SpaceInfo): Promise<SpaceInfo> {
  if (!space.id) return entered;
  const { data: present } = await pelQuintApiClient.space.getSpaceById(space.id);
  const { name, description, logo } = space;
  return { ...entered, ...present, ...getChangedFields({ name, description, logo }, entered) };
}
