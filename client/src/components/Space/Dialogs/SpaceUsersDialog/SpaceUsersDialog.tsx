/*
 * Shows the members of the space in a dialog with a search field. The outer component only decides
 * by `uiStore` whether the dialog is there; the inner one loads the members when it mounts and
 * filters them on each render. Typing reaches the filter through a debounce, and each match is
 * drawn as a `SpaceUserCard`. The search runs over the members already loaded and asks the server
 * nothing.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SpaceMember } from '#modules/Api/families/SpaceApi.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { debounce } from '#shared/timing.ts';
import { Dialog, DialogCloseReason } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import { SpaceUserCard } from './SpaceUserCard.tsx';
import styles from './SpaceUsersDialog.module.css';
import { useSpaceUsersDialog } from './SpaceUsersDialogProvider.tsx';

export const SpaceUsersDialog = observer(() => {
  const { t } = useTranslation();
  const { spaceStore, uiStore } = useStores();
  // Returning null unmounts the content, so each opening starts with an empty search and loads the
  // members anew.
  if (!uiStore.isSpaceUsersDialogVisible) return null;
  // Other reasons for closing than the close button are ignored, so the dialog isn't lost by
  // accident.
  return (
    <Dialog
      title={
        <FigmaTypography size="h2" multilineWithEllipsis={3} style={wholeWords} className={styles.title}>
          {t('moderator.usersInSpace', { spaceName: spaceStore.space?.name })}
        </FigmaTypography>
      }
      isUseClickOutsideDisabled
      contentClassName={styles.dialog}
      onClose={(reason) => reason === DialogCloseReason.CloseButton && uiStore.setIsSpaceUsersDialogVisible(false)}
    >
      <SpaceUsersDialogContent />
    </Dialog>
  );
});

const SEARCH_DELAY_MS = 300;

/**
 * A component of its own, so that its effects run when the dialog opens and not when the button
 * beside it is drawn.
 */
const SpaceUsersDialogContent = () => {
  const { t } = useTranslation();
  const { users, isLoading, getUsers } = useSpaceUsersDialog();
  const [search, setSearch] = useState('');
  // Made once, since the debounce keeps its timer inside: a new one on each render couldn't hold
  // back the calls of the one before. Letters typed less than 300 ms apart lead to one search.
  const searchLater = useMemo(() => debounce(setSearch, SEARCH_DELAY_MS), []);
  // Hands over `cancel` as the clean-up, so a search that still waits is dropped when the dialog
  // closes.
  useEffect(() => searchLater.cancel, [searchLater]);
  // `void` discards the promise, as an effect may return nothing but a clean-up function.
  useEffect(() => void getUsers(), [getUsers]);

  // Spaces around the search don't count, so " ann " finds the same members as "ann".
  const found = users.filter((user) => fits(user, search.trim()));
  return (
    <>
      <FigmaTypography color="var(--zk-secondaryBase)">{t('moderator.usersDialogDescription')}</FigmaTypography>
      {isLoading ? (
        <div className={styles.loading}>
          <Loader size={48} />
        </div>
      ) : (
        <>
          <NewInput
            id="search-user"
            fullWidth
            aria-label={t('common.search')}
            placeholder={t('common.search')}
            showClearButton
            onClear={() => searchLater('')}
            onChange={(event) => searchLater(event.target.value)}
            className={styles.search}
          />
          <div className={styles.users}>
            {found.map((user) => (
              <SpaceUserCard key={user.id} user={user} />
            ))}
            {!found.length && (
              <FigmaTypography center className={styles.nothing}>
                {t('common.notFound')}
              </FigmaTypography>
            )}
          </div>
        </>
      )}
    </>
  );
};

/**
 * Either text may match, in any case of letters: "AN" finds "Joanna". An empty search fits whoever
 * has a name or an address; a member with neither is never found, since a missing text doesn't
 * match.
 */
function fits({ username, email }: SpaceMember, search: string) {
  return [username, email].some((text) => text?.toLowerCase().includes(search.toLowerCase()));
}
