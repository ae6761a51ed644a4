/** The choices of colour theme, in the order in which they are offered. `auto` follows the system. */
export const ThemeId = {
  light: 'zk-light-theme',
  dark: 'zk-dark-theme',
  auto: 'zk-auto-theme',
} as const;
export type ThemeId = (typeof ThemeId)[keyof typeof ThemeId];

/** What a media query asks, ready for a stylesheet; `useMediaQuery` watches the same texts. */
export const MediaQuery = {
  IS_COMPACT: '@media (max-width: 640px), (max-height: 480px)',
  IS_COMPACT_WIDTH: '@media (max-width: 640px)',
  IS_COMPACT_HEIGHT: '@media (max-height: 480px)',
  IS_WIDE_COMPACT: '@media (max-height: 480px) AND (min-width: 640px)',
  IS_NOT_WIDE_COMPACT: '@media (min-height: 480px), (max-width: 640px)',
  WIDTH_375: '@media (max-width: 375px)',
  WIDTH_393: '@media (max-width: 393px)',
  WIDTH_460: '@media (max-width: 460px)',
  WIDTH_568: '@media (max-width: 568px)',
  WIDTH_560: '@media (max-width: 560px)',
  WIDTH_640: '@media (max-width: 640px)',
  WIDTH_840: '@media (max-width: 840px)',
  WIDTH_960: '@media (max-width: 960px)',
  WIDTH_1024: '@media (max-width: 1024px)',
  MIN_WIDTH_1024: '@media (min-width: 1024px)',
  WIDTH_1240: '@media (max-width: 1240px)',
  WIDTH_1365: '@media (max-width: 1365px)',
  WIDTH_1280: '@media (max-width: 1280px)',
  WIDTH_640_OR_HEIGHT_700: '@media (max-width: 640px), (max-height: 700px)',
  WIDTH_640_OR_HEIGHT_760: '@media (max-width: 640px), (max-height: 760px)',
  WIDTH_960_AND_HEIGHT_700: '@media (max-width: 960px) and (max-height: 700px)',
  WIDTH_960_OR_HEIGHT_760: '@media (max-width: 960px), (max-height: 760px)',
  WIDTH_1420: '@media (max-width: 1420px)',
  WIDTH_1440: '@media (max-width: 1440px)',
  WIDTH_1920: '@media (max-width: 1920px)',
  HEIGHT_1024: '@media (max-height: 1024px)',
  HEIGHT_960: '@media (max-height: 960px)',
  HEIGHT_900: '@media (max-height: 900px)',
  HEIGHT_760: '@media (max-height: 760px)',
  HEIGHT_800: '@media (max-height: 800px)',
  HEIGHT_700: '@media (max-height: 700px)',
  HEIGHT_480: '@media (max-height: 480px)',
  COMMON_PANELS_VIEW_IN_ROOM_BP: '@media (max-width: 1420px), (max-height: 900px)',
  COMMON_PANELS_VIEW_IN_ROOM_BP_MOBILE: '@media (max-width: 960px)',
  COMMON_PANELS_VIEW_IN_ROOM_BP_SMALL_BUTTONS:
    '@media ((max-width: 1420px) or (max-height: 900px)) and (min-width: 961px)',
} as const;
export type MediaQuery = (typeof MediaQuery)[keyof typeof MediaQuery];

/** Without the "@media" word: the window's matcher takes it as it stands. */
export const landscapeMediaQuery = '(min-aspect-ratio: 13/9)';

/** Stacking layers. What must sit just under a layer uses that layer minus one. */
export const ZIndex = {
  ROOM_FOREGROUND: 5,
  SLOT_BUTTON: 7,
  HEADER: 10,
  PEER_TRUE_FULLSCREEN: 20,
  OVERLAY: 40,
  DIALOG: 50,
  POPUP_COVER: 60,
  POPUP: 99,
  TOOLTIP: 100,
  MAX: 9999,
} as const;

/**
 * Screen sizes in pixels.
 * @public
 */
export const Breakpoint = {
  WIDTH_350: 350,
  WIDTH_375: 375,
  WIDTH_393: 393,
  WIDTH_460: 460,
  WIDTH_568: 568,
  WIDTH_560: 560,
  WIDTH_640: 640,
  WIDTH_840: 840,
  WIDTH_960: 960,
  WIDTH_1024: 1024,
  WIDTH_1240: 1240,
  WIDTH_1280: 1280,
  WIDTH_1365: 1365,
  WIDTH_1420: 1420,
  WIDTH_1440: 1440,
  WIDTH_1920: 1920,
  HEIGHT_1024: 1024,
  HEIGHT_960: 960,
  HEIGHT_900: 900,
  HEIGHT_800: 800,
  HEIGHT_760: 760,
  HEIGHT_700: 700,
  HEIGHT_480: 480,
} as const;

/** Sizes of the page's frame in pixels. The navigation bar is the room's top bar, the control panel its bottom bar. */
export const LayoutSize = {
  SCROLLBAR_WIDTH: 3,
  SCROLLBAR_HEIGHT: 3,
  BASIC_HEADER_MOBILE_HEIGHT: 56,
  BASIC_HEADER_DESKTOP_HEIGHT: 80,
  NAVBAR_HEIGHT: 64,
  NAVBAR_HEIGHT_960: 52,
  CONTROLPANEL_HEIGHT: 64,
  CONTROLPANEL_HEIGHT_960: 52,
  CONTROLPANEL_HEIGHT_MOBILE: 56,
  CONTROLPANEL_HEIGHT_SLOT_FULLSCREEN: 64,
  MOBILE_NAVBAR_HEIGHT: 36,
  MOBILE_NAVBAR_PADDING: 8,
  MOBILE_CONTROLPANEL_HEIGHT: 36,
  MOBILE_CONTROLPANEL_PADDING: 8,
  MOBILE_PAGINATION_PADDING: 8,
  SIDE_PANEL_WIDTH: 388,
  SIDE_PANEL_WIDTH_BREAKOUT_ROOMS: 740,
  NARROW_SCREEN_BREAK_POINT: 1280,
  GRID_PADDING: 8,
  GRID_MOBILE_DEMO_GAP: 24,
  GRID_MOBILE_GAP: 8,
  GRID_DESKTOP_GAP: 16,
  DESKTOP_PAGINATION_HEIGHT: 48,
  COLLAPSED_ANNOUNCEMENT_COMPACT_HEIGHT: 60,
  COLLAPSED_ANNOUNCEMENT_HEIGHT: 72,
} as const;

/** Web font families, each holding one weight. */
export const FontFamily = {
  BRAND: 'PTRootUIWebRegular',
  BRAND_BOLD: 'PTRootUIWebBold',
  BRAND_LIGHT: 'PTRootUIWebLight',
  BRAND_MEDIUM: 'PTRootUIWebMedium',
} as const;

/**
 * The shadow of raised surfaces.
 * @public
 */
export const Shadow = { Default: '0px 4px 15px rgba(0, 0, 0, 0.17)' } as const;

/** Colours that follow neither theme nor brand. Whatever lies on a themed surface takes its colours from the theme. */
export const Colors = {
  RED0: '#FC2F2F',
  RED1: '#fd8282',
  RED2: '#feacac',
  RED3: '#D9042B',
  RED4: 'rgba(217, 4, 43, 0.1)',
  RED5: '#FDE9E9',
  RED6: '#FE9FA9',
  DARK0: '#333333',
  DARK1: '#060A2D',
  DARK3: '#1D1D2C',
  BLUE0: '#4C76B5',
  BLUE1: '#7EA4DC',
  BLUE2: '#0C8EED',
  BLUE4: '#1399FA',
  BlUE5: '#E8F5FF',
  BLUE6: '#163498',
  BLUE7: '#3D5ECC',
  BLUE8: 'rgba(19, 153, 250, 0.1)',
  BLUE9: 'rgba(22, 52, 152, 0.1)',
  GREY1: '#DEE3E7',
  GREY2: '#E8E8E9',
  GREY3: '#A1B0BC',
  GREY4: '#B8B6C2',
  GREY5: '#676767',
  GREY6: '#BDBDBD',
  GREY7: 'rgba(51, 51, 51, 0.8)',
  GREY8: '#EEEEEE',
  GREY9: '#AAAAAA',
  GREY10: '#DADADA',
  GREY11: '#636363',
  GREY12: 'rgba(51, 51, 51, 0.6)',
  GREY13: '#F6F6F9',
  GREY14: 'rgba(51, 51, 51, 0.2)',
  GREY15: 'rgba(255, 255, 255, 0.2)',
  GREY16: '#4A494E',
  GREY17: '#E2E2F0',
  GREY18: '#DADAE5',
  GREY19: '#A1A4BC',
  GREY20: '#F6F6FC',
  GREY21: '#A7A7A7',
  GREY22: '#7A7D98',
  GREY23: '#F3F2F9',
  GREY24: '#EBEBEB',
  GREY25: '#D4D5DE',
  GREY26: '#5C5D6C',
  GREY27: '#F1F1F4',
  GREEN1: '#54F147',
  GREEN2: '#C9F9CE',
  GREEN3: '#23BE33',
  GREEN4: 'rgba(35, 190, 51, 0.2)',
  YELLOW: '#FFAF37',
  YELLOW1: '#EFCB0B',
  ORANGE: '#EFA20B',
  ORANGE1: '#FFFBF4',
  ORANGE2: '#FC9E22',
  ORANGE3: 'rgba(239, 162, 11, 0.1)',
  PURPLE: '#7918AA',
} as const;
