/*
 * Lays out the spaces from the shared list store as virtualized rows of cards, with a filter,
 * further pages at the end of the list and the dialog for a new or edited space. The filter text
 * is kept here and passed to each fetch as well as to the dialog. Opening navigates to the space;
 * editing fetches it first and puts it in the store, whose spaceToEdit draws the dialog. A
 * variable outside the component remembers which edit is still wanted.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { Virtualizer } from 'virtua';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SpaceInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { ListEnd } from '../Common/ListEnd/ListEnd.tsx';
import { Grid } from './components/Grid.tsx';
import { SpaceCard } from './components/SpaceCard.tsx';
import { EditSpace } from './dialogs/space/EditSpace.tsx';
import styles from './Spaces.module.css';

interface SpacesGridProps {
  isCustomSpaceImageAllowed?: boolean;
  isWhiteLabel?: boolean;
}

export const SpacesGrid = observer(({ isCustomSpaceImageAllowed = false, isWhiteLabel = false }: SpacesGridProps) => {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { marketing } = useStores().rootStore.metrics;
  const { all: spaces, spaceToEdit } = spacesListStore;
  const [filter, setFilter] = useState('');
  const columns = useColumns();

  useObserved(
    () => spacesListStore.error,
    (error) => error && showErrorToast(t(error, spacesListStore.errorParams)),
    { atOnce: true },
  );

  const applyFilter = (text: string) => {
    // The same text again sends no request, as the list already answers it.
    if (text !== filter) void spacesListStore.fetchSpaces(text);
    setFilter(text);
  };
  const open = (spaceId: string) => {
    // Counts the attempt; the entry itself is tracked by the space page when it has the id.
    marketing.trackEnterSpaceAttempt(spaceId);
    void navigate(`/space/${spaceId}`);
  };

  const { isMobileDevice } = deviceDetector;
  const newSpace = t('admin.spaces.createNewSpace');
  return (
    <>
      {spaceToEdit && <EditSpace key={spaceToEdit.id} space={spaceToEdit} filter={filter} />}
      <Grid createTooltip={newSpace} onCreate={create} onFilter={applyFilter}>
        <Virtualizer data={inRows(spaces, columns)}>
          {(row) => (
            <div key={row[0]!.id} className={styles.row}>
              {row.map((space) => {
                // Where custom images are not allowed, the logo is dropped here. With a white
                // label the card then hides its image altogether, even if the space has a logo.
                const image = isCustomSpaceImageAllowed ? space.logo : undefined;
                return (
                  <SpaceCard
                    key={space.id}
                    id={space.id}
                    name={space.name}
                    image={image}
                    hideImage={isWhiteLabel && !image}
                    roleInSpace={space.roleInSpace}
                    editable={!isMobileDevice}
                    onOpen={open}
                    onEdit={(spaceId) => void edit(spaceId)}
                  />
                );
              })}
            </div>
          )}
        </Virtualizer>
        {!spaces.length &&
          (filter ? (
            <FigmaTypography size="h3" center className={styles.nothing}>
              {t('common.nothingFound')}
            </FigmaTypography>
          ) : (
            <SpaceCard id="empty" name={`+ ${newSpace}`} editable={false} onOpen={create} />
          ))}
        <ListEnd count={spaces.length} onReached={() => spacesListStore.fetchSpacesMore(filter)} />
      </Grid>
    </>
  );
});

/** As many as `Spaces.module.css` leaves room for. */
function useColumns() {
  // Height counts as well: a window of 1300 by 400 gets one column, 1000 by 800 gets two and 1300
  // by 800 gets three. The narrow case must be tested first, since a width of 800 matches both
  // queries.
  const isNarrow = useMediaQuery('(max-width: 850px), (max-height: 480px)');
  const isMiddle = useMediaQuery('(max-width: 1236px)');
  if (isNarrow) return 1;
  return isMiddle ? 2 : 3;
}

/**
 * Seven spaces in three columns make three rows of 3, 3 and 1. An empty list makes no rows, and no
 * row is ever empty, which the use of row[0]! as a key relies on.
 */
const inRows = (spaces: readonly SpaceInfo[], columns: number) =>
  Array.from({ length: Math.ceil(spaces.length / columns) }, (_, row) =>
    spaces.slice(row * columns, (row + 1) * columns),
  );

/** The space whose "Edit" was pressed last. */
let idToEdit = '';

async function edit(spaceId: string) {
  // Set before the wait, so a later press replaces it. Press Art and then Music, and Art's answer
  // finds Music here and is dropped, whichever answer comes first.
  idToEdit = spaceId;
  const space = await spacesListStore.getSpaceById(spaceId);
  // Meanwhile the person may have chosen another one, or begun a new one.
  if (!space || idToEdit !== spaceId || spacesListStore.spaceToEdit) return;
  // Uses up the wish. After two presses on one card the second answer finds an empty id and does
  // not reopen a dialog that has been closed meanwhile.
  idToEdit = '';
  spacesListStore.setSpaceToEdit(space);
}

/**
 * Leaves idToEdit as it is: a pending edit gives way because the new space already occupies
 * spaceToEdit.
 */
const create = () => spacesListStore.startNewSpace();
