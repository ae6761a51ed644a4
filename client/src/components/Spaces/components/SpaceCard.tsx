/*
 * Shows one space as a card with its logo and name. A button without text covers the card and
 * opens the space, and an edit button appears only when the parent gives an edit callback, the
 * card is editable and the role counts as an admin's. Both callbacks receive the id of the space,
 * so a parent can share one handler among many cards.
 */
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { isSpaceAdminRole, type SpaceRole } from '#shared/roles.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './SpaceCard.module.css';

interface SpaceCardProps {
  id: string;
  name: string;
  /**
   * Null, undefined and an empty string are treated alike: the logo of the current theme is shown
   * instead.
   */
  image?: string | null;
  /** Leaves the place of the logo empty. */
  hideImage?: boolean;
  roleInSpace?: SpaceRole;
  editable?: boolean;
  onOpen(spaceId: string): void;
  /**
   * Leaving it out removes the edit button, whatever the role is.
   */
  onEdit?(spaceId: string): void;
}

export const SpaceCard = ({
  id,
  name,
  image,
  hideImage = false,
  roleInSpace,
  editable = true,
  onOpen,
  onEdit,
}: SpaceCardProps) => {
  const { t } = useTranslation();
  const { LogoMax } = useTheme();
  const [isAdmin] = useState(() => isSpaceAdminRole(roleInSpace));

  return (
    <div className={styles.card}>
      {/* Lies under the rest: the whole card opens the space. */}
      <button
        type="button"
        aria-label={name}
        className={styles.open}
        onClick={() => onOpen(id)}
        data-testid="space-card"
        data-qa-space-name={name}
        data-stats="ui_spaces_space_enter"
        data-goal="enter_group"
      />
      <div className={styles.top}>
        {!hideImage && <div className={styles.logo}>{image ? <img src={image} alt="" /> : <LogoMax alt="" />}</div>}
        {onEdit && editable && isAdmin && (
          <IconButton
            id="edit-space"
            subVariant="link"
            text={t('common.edit')}
            className={styles.edit}
            onClick={() => onEdit(id)}
            data-stats="ui_spaces_space_edit"
          />
        )}
      </div>
      <div className={styles.name} title={name}>
        {name}
      </div>
    </div>
  );
};
