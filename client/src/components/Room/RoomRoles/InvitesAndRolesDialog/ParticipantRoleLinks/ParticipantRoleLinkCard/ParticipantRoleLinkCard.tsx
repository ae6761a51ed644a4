/*
 * Draws one link as a card with a copy button and a menu. Copying runs the context's
 * `copyLinkToClipboard` inside `copyWithNotice`, which tells the person the outcome. Choosing to
 * edit puts the link into the context, at which the dialog brings up the form.
 */
import Copy from 'lucide-react/icons/copy';
import EllipsisVertical from 'lucide-react/icons/ellipsis-vertical';
import { useTranslation } from '#locales/useTranslation.ts';
import type { AccessLink } from '#modules/Api/families/AccessLinkApi.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { UserCard } from '#ui-kit/components/UserCard.tsx';
import { copyWithNotice } from '../../copyWithNotice.ts';
import { roleTexts, useInvitesAndRoles } from '../../InvitesAndRolesContext.ts';
import styles from '../ParticipantRoleLinks.module.css';
import { ExtraMenu } from './ExtraMenu.tsx';

/** One link, under the name of whoever it is for. */
export const ParticipantRoleLinkCard = ({ linkData: { id, name, role } }: { linkData: AccessLink }) => {
  const { t } = useTranslation();
  // Each choice of editing passes a new object, even for the same link. The form relies on that
  // identity to see whether its link is still the open one when a save ends. The id in it makes
  // the save an update.
  const { copyLinkToClipboard, setLinkToEdit } = useInvitesAndRoles();
  // The table covers only the roles that a link can give. Any other role yields undefined, and the
  // description then gets an empty string in its place.
  const roleText = roleTexts[role];
  return (
    <UserCard
      data-testid="access-link-card"
      className={styles.card}
      name={name}
      shouldWrapName
      description={t('usersRoles.linkWithRole', { role: roleText ? t(roleText).toLowerCase() : '' })}
      controls={
        <>
          <IconButton
            id="copy-participant-link"
            size="small"
            icon={<Icon of={Copy} />}
            aria-label={t('common.copyLink')}
            onClick={() => void copyWithNotice(() => copyLinkToClipboard(id))}
          />
          <DropDownButton
            id={`${id}-participant-extra-menu`}
            size="small"
            icon={<Icon of={EllipsisVertical} />}
            aria-label={t('common.settings')}
            menu={<ExtraMenu name={name} linkId={id} onEdit={() => setLinkToEdit({ id, name, role })} />}
          />
        </>
      }
    />
  );
};
