import type { ComponentType, ImgHTMLAttributes } from 'react';

export type Picture = ComponentType<ImgHTMLAttributes<HTMLImageElement>>;

/** A component that shows one picture. It is decoration until the caller gives it an `alt` text. */
export const picture =
  (address: string): Picture =>
  (props) => <img alt="" draggable={false} {...props} src={address} />;

export const emptyPicture: Picture = () => null;
