import { type ComponentPropsWithoutRef, useEffect, useRef, useState } from 'react';
import { getInitials, pickColor } from '#shared/names.ts';
import { usePersonPicture } from '../hooks/usePersonPicture.ts';
import { avatarKeys, colors } from '../palettes.ts';
import defaultAvatar from '../pictures/defaultAvatar.svg';
import styles from './Avatar.module.css';

export interface AvatarProps extends ComponentPropsWithoutRef<'div'> {
  /** Gives the initials and the colour. */
  userName?: string | null;
  /** Drawn only from where pictures of people may come, and only when it is small enough. */
  imageUrl?: string | null;
  /** What a person without a name gets. */
  defaultImage?: string;
  showDefaultImage?: boolean;
  /** Takes `avatarSize` or the caller's styles instead of half of the parent. */
  fixedSize?: boolean;
  avatarSize?: number;
  /** Sized by the nearest element that is a size container. How an avatar is sized is settled when it first shows. */
  isInContainer?: boolean;
}

/** A person's picture in a circle, or their initials. */
export const Avatar = ({
  userName,
  imageUrl,
  defaultImage = defaultAvatar,
  showDefaultImage = true,
  fixedSize = false,
  avatarSize,
  isInContainer = false,
  className = '',
  style,
  children,
  ...divProps
}: AvatarProps) => {
  const [sizing] = useState<Sizing>(() => (isInContainer ? 'container' : fixedSize ? 'fixed' : 'parent'));
  const [element, parentSize] = useParentSize(sizing === 'parent');
  const diameter = Math.round(parentSize / 2);

  const initials = userName ? getInitials(userName) : '';
  const ownPicture = usePersonPicture(imageUrl);
  const picture = ownPicture ?? (!initials && showDefaultImage && defaultImage);
  const sizes = {
    container: undefined,
    fixed: { width: avatarSize, height: avatarSize ?? 32 },
    parent: { width: diameter, height: diameter, fontSize: Math.min(Math.floor(diameter * 0.5), 24) },
  };

  return (
    <div
      {...divProps}
      ref={element}
      className={`${styles.avatar} ${isInContainer ? styles.inContainer : styles.limited} ${className}`}
      style={{
        ...(picture
          ? { backgroundImage: `url(${JSON.stringify(picture)})` }
          : userName && { backgroundColor: pickColor(avatarColors, userName) }),
        ...sizes[sizing],
        ...style,
      }}
    >
      {!ownPicture && initials}
      {children}
    </div>
  );
};

const avatarColors = avatarKeys.map((key) => colors[key]);

type Sizing = 'container' | 'fixed' | 'parent';

/** The smaller side of the element's parent, 0 until it was measured. */
function useParentSize(isWatched: boolean) {
  const element = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState(0);
  useEffect(() => {
    const parent = element.current?.parentElement;
    if (!isWatched || !parent) return;
    const observer = new ResizeObserver(([entry]) => {
      if (entry) setSize(Math.min(entry.contentRect.width, entry.contentRect.height));
    });
    observer.observe(parent);
    return () => observer.disconnect();
  }, [isWatched]);
  return [element, size] as const;
}
