/*
 * Makes the chat's icons out of Lucide glyphs. One factory takes a glyph with its defaults and
 * returns a component, whose props then win over those defaults wherever they are given. The icons
 * are hidden from screen readers, so a control that shows nothing else needs a label of its own.
 */
import type { LucideIcon } from 'lucide-react';
import ChevronLeft from 'lucide-react/icons/chevron-left';
import CircleX from 'lucide-react/icons/circle-x';
import Copy from 'lucide-react/icons/copy';
import Download from 'lucide-react/icons/download';
import EllipsisVertical from 'lucide-react/icons/ellipsis-vertical';
import File from 'lucide-react/icons/file';
import MailX from 'lucide-react/icons/mail-x';
import Maximize2 from 'lucide-react/icons/maximize-2';
import MessageCircleMore from 'lucide-react/icons/message-circle-more';
import Minimize2 from 'lucide-react/icons/minimize-2';
import PinOff from 'lucide-react/icons/pin-off';
import RotateCw from 'lucide-react/icons/rotate-cw';
import Search from 'lucide-react/icons/search';
import SendHorizontal from 'lucide-react/icons/send-horizontal';
import Settings from 'lucide-react/icons/settings';
import SquareArrowOutUpRight from 'lucide-react/icons/square-arrow-out-up-right';
import SquareX from 'lucide-react/icons/square-x';
import Trash2 from 'lucide-react/icons/trash-2';
import VolumeX from 'lucide-react/icons/volume-x';
import X from 'lucide-react/icons/x';
import type { CSSProperties } from 'react';
import { ChatColor } from './colors.ts';

export interface ChatIconProps {
  className?: string;
  /** The colour of the glyph; "currentColor" takes that of the text around it. */
  fill?: string;
  /**
   * In pixels, as is the height. Setting one leaves the other at its default, and the glyph is
   * fitted into the box without being stretched.
   */
  width?: number;
  height?: number;
  /**
   * A width or height in here loses to the props of that name.
   */
  style?: CSSProperties;
}

interface Defaults {
  fill?: string;
  width?: number;
  height?: number;
  /** The part of the glyph's grid, 24 by 24, that is drawn. */
  viewBox?: string;
  /** The shape is a disc with a white glyph on it. */
  isDisc?: boolean;
}

/**
 * Lucide draws outlines, so `fill` normally becomes the colour of the stroke. For a disc it fills
 * the shape, and the stroke turns white. The size is repeated in the inline style, which wins over
 * ordinary rules of a style sheet, and `flexShrink` keeps a narrow row from squeezing the icon
 * unless `style` says otherwise.
 */
const chatIcon =
  (Glyph: LucideIcon, defaults: Defaults = {}) =>
  ({
    className,
    fill = defaults.fill ?? 'currentColor',
    width = defaults.width ?? 24,
    height = defaults.height ?? 24,
    style,
  }: ChatIconProps) => (
    <Glyph
      aria-hidden
      className={className}
      width={width}
      height={height}
      {...(defaults.viewBox && { viewBox: defaults.viewBox })}
      strokeWidth={1.75}
      {...(defaults.isDisc ? { color: 'white', fill } : { color: fill })}
      style={{ flexShrink: 0, ...style, width, height }}
    />
  );

const accent = { fill: ChatColor.ACCENT_04 };

export const CollapseIcon = chatIcon(Minimize2, accent);
export const ExpandIcon = chatIcon(Maximize2, accent);
export const OpenInPopupIcon = chatIcon(SquareArrowOutUpRight, accent);
/**
 * Cuts the empty sides off the grid: 8 by 16 units drawn at 8 by 16 pixels, so the arrow keeps the
 * scale of a 24 pixel icon.
 */
export const BackIcon = chatIcon(ChevronLeft, { ...accent, width: 8, height: 16, viewBox: '8 4 8 16' });
export const CloseIcon = chatIcon(X, accent);
export const ChatBubbleIcon = chatIcon(MessageCircleMore);
export const CloseCircleIcon = chatIcon(CircleX, { fill: '#A1B0BC', isDisc: true });
export const RemoveSquareIcon = chatIcon(SquareX, accent);
export const MoreVerticalIcon = chatIcon(EllipsisVertical, accent);
/**
 * The height decides the scale here: 12 / 16 is 0.75, less than 18 / 22, so the 22 units of width
 * take 16.5 of the 18 pixels.
 */
export const MutedIcon = chatIcon(VolumeX, { width: 18, height: 12, viewBox: '1 4 22 16' });
export const UnpinIcon = chatIcon(PinOff, accent);
export const SearchIcon = chatIcon(Search, { fill: '#fff' });
export const SendIcon = chatIcon(SendHorizontal);
/**
 * The whole grid of 24 is fitted into the width, which gives a glyph of 16 by 16 in the middle of
 * the 18 pixels of height.
 */
export const SendOutlineIcon = chatIcon(SendHorizontal, { fill: '#000', width: 16, height: 18 });
export const SettingsIcon = chatIcon(Settings);
export const TrashIcon = chatIcon(Trash2);
export const SmallCloseIcon = chatIcon(X);
export const DownloadIcon = chatIcon(Download);
export const SmallDownloadIcon = chatIcon(Download);
export const DeleteMessagesIcon = chatIcon(MailX);
export const CopyIcon = chatIcon(Copy);
export const FileIcon = chatIcon(File);
export const ErrorCircleIcon = chatIcon(CircleX, { fill: ChatColor.ERROR_BASE, isDisc: true });
export const RetryIcon = chatIcon(RotateCw);
