/*
 * Draws a user's avatar and adds the user's own colour as its background only while
 * usePersonPicture gives no picture. With a picture the spread gets `false`, which adds nothing,
 * so the style holds just flexShrink.
 */
import { observer } from 'mobx-react-lite';
import { Avatar } from '#ui-kit/components/Avatar.tsx';
import { usePersonPicture } from '#ui-kit/hooks/usePersonPicture.ts';
import type { ChatUser } from '../models/ChatUser.ts';
import { ChatColor } from '../theme/colors.ts';

/** Somebody's picture, or their initials on their own colour. */
export const UserAvatar = observer(({ user, size = 40 }: { user: ChatUser; size?: number }) => {
  const picture = usePersonPicture(user.avatarUrl);
  return (
    <Avatar
      fixedSize
      avatarSize={size}
      userName={user.displayName}
      imageUrl={user.avatarUrl}
      style={{ flexShrink: 0, ...(!picture && { backgroundColor: ChatColor[user.getAvatarColor] }) }}
    />
  );
});
