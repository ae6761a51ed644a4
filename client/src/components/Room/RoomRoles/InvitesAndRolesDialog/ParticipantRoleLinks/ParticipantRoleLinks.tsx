/*
 * Lays out the list view of the dialog: the room, the search, the bar with the count and the
 * button for a new link, and the links. The data lives in the links store from the context: a
 * search changes the filter there and fetches again, and the observers redraw when the result
 * arrives. Folding the list and opening the form are state of the dialog, so this view only calls
 * the functions that change them.
 */
import ChevronDown from 'lucide-react/icons/chevron-down';
import ChevronRight from 'lucide-react/icons/chevron-right';
import Link from 'lucide-react/icons/link';
import Plus from 'lucide-react/icons/plus';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { RoomRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { copyText } from '#shared/clipboard.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { RoomType } from '#shared/rooms.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { SearchInput } from '#ui-kit/components/SearchInput.tsx';
import { copyWithNotice } from '../copyWithNotice.ts';
import { useInvitesAndRoles } from '../InvitesAndRolesContext.ts';
import styles from './ParticipantRoleLinks.module.css';
import { ParticipantRoleLinksList } from './ParticipantRoleLinksList.tsx';

/** The room and its links. */
export const ParticipantRoleLinks = observer(() => {
  const { t } = useTranslation();
  const { isCompact } = useStores().uiStore;
  const { accessLinks, setLinkToEdit, isListShown, toggleListVisibility } = useInvitesAndRoles();
  // `all` may be missing while nothing is loaded: the badge then shows 0 and no list is rendered.
  // `nameFilter` only seeds the search field, so a filter still held by the store is visible when
  // the view is mounted again.
  const { all, nameFilter, roomInfo } = accessLinks;
  // While `roomInfo` is missing this is false, and a link begun then starts as co-moderator.
  const isWebinar = roomInfo?.type === RoomType.Webinar;

  // The name is not passed to the fetch but set in the store, so it has to be set first.
  const search = (name: string) => {
    accessLinks.setNameFilter(name);
    void accessLinks.fetchAccessLinks();
  };
  // The empty name marks the link as new for the dialog's title and the form's buttons, and
  // without an id saving creates it. In a webinar the role starts as speaker, elsewhere as
  // co-moderator, since the form offers speakers only in webinars.
  const createLink = () => setLinkToEdit({ name: '', role: isWebinar ? RoomRole.Speaker : RoomRole.CoModerator });

  return (
    <>
      <RoomHeader />
      <Divider margin={16} />
      <SearchInput
        id="participant-name"
        isOpen
        canClose={false}
        placeholder={t('usersRoles.searchPlaceHolder')}
        aria-label={t('usersRoles.searchPlaceHolder')}
        defaultValue={nameFilter ?? ''}
        onSearch={search}
      />
      <div className={styles.links}>
        <IconButton
          id="show-hide-list"
          size="small"
          subVariant="clear"
          icon={<Icon of={isListShown ? ChevronDown : ChevronRight} />}
          aria-label={t('usersRoles.createdLinksWithRoles')}
          aria-expanded={isListShown}
          onClick={toggleListVisibility}
        />
        <div className={styles.title}>
          {t('usersRoles.createdLinksWithRoles')}
          <Badge>{all?.length ?? 0}</Badge>
        </div>
        <IconButton
          id="create-link"
          size="small"
          variant="primary"
          icon={<Icon of={Plus} />}
          text={t('usersRoles.createLink')}
          hideText={isCompact}
          onClick={createLink}
        />
      </div>
      {isListShown && all && <ParticipantRoleLinksList links={all} />}
    </>
  );
});

/**
 * As an observer of its own it follows the name of the space, which the rest of the view doesn't
 * read, without redrawing the search and the links.
 */
const RoomHeader = observer(() => {
  const { t } = useTranslation();
  const { space } = useStores().spaceStore;
  const { roomInfo } = useInvitesAndRoles().accessLinks;
  // No header until the room is known. The hooks stand above this return, so their order is the
  // same in both cases.
  if (!roomInfo) return null;
  // Only a public room gets the copy button. The alias "weekly" gives the path "/room/weekly" on
  // the current origin; the click checks `alias` first, so that an address without one is never
  // copied.
  const { alias, isPublic, name, type } = roomInfo;
  return (
    <div className={styles.room}>
      <div className={styles.names}>
        <Badge>{t(type === RoomType.Webinar ? 'common.webinar' : 'common.conference')}</Badge>
        <div className={styles.path}>
          <span className={styles.space} title={space?.name}>
            {space?.name}
          </span>
          <span>/</span>
          <span className={styles.name} title={name}>
            {name}
          </span>
        </div>
      </div>
      {isPublic && (
        <IconButton
          id="copy-link"
          size="small"
          variant="primary"
          icon={<Icon of={Link} />}
          tooltip={t('usersRoles.copyRoomLink')}
          onClick={() => alias && void copyWithNotice(() => copyText(`${CURRENT_ORIGIN}/room/${alias}`))}
        />
      )}
    </div>
  );
});
