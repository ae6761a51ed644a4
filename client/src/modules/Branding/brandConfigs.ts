import { settings } from '../../settings.ts';
import { ThemeId } from '#ui-kit/constants.ts';
import type { Palette } from '#ui-kit/palettes.ts';
import { PlanId } from '#shared/accounts.ts';
import { PRODUCT_SITE_ORIGIN } from '#shared/constants.ts';
// What only the page for unsupported browsers shows is not inline: every page has this file.
import chromeIcon from './browsers/chrome.svg?no-inline';
import edgeIcon from './browsers/edge.svg?no-inline';
import yandexIcon from './browsers/yandex.svg?no-inline';
import dravilonethIconDark from './draviloneth/icon-dark.svg';
import dravilonethIconLight from './draviloneth/icon-light.svg';
import dravilonethLogo from './draviloneth/logo-dark.svg';
import { emptyPicture, type Picture, picture } from './picture.tsx';
import {
  dravilonethPlanDescriptions,
  type PlanDescriptions,
  skarnoveticPlanDescriptions,
  vortaxelPlanDescriptions,
  vortaxelPlanDescriptionsABTest,
} from './planDescriptions.ts';
import skarnoveticIconDark from './skarnovetic/icon-zk-dark.svg';
import skarnoveticIconLight from './skarnovetic/icon-zk-light.svg';
import skarnoveticLogoDark from './skarnovetic/logo-zk-dark.svg';
import skarnoveticLogoLight from './skarnovetic/logo-zk-light.svg';
import skarnoveticLogoMaxDark from './skarnovetic/logo-zk-max-dark.svg';
import skarnoveticLogoMaxLight from './skarnovetic/logo-zk-max-light.svg';
import skarnoveticPageBack from './skarnovetic/pageBack.svg';
import vortaxelIcon from './vortaxel/icon.svg';
import vortaxelLogoDark from './vortaxel/logo-dark.svg?no-inline';
import vortaxelLogoLight from './vortaxel/logo-light.svg?no-inline';
import vortaxelLogoMaxDark from './vortaxel/logo-max-dark.svg';
import vortaxelLogoMaxLight from './vortaxel/logo-max-light.svg';

/** Everything that differs from brand to brand. */
export interface BrandConfig {
  /** A text key, or plain text that the translation returns unchanged. */
  name: string;
  /** Host of the brand's web application. */
  webAppDomain: string;
  company: string;
  pageTitle: string;
  language: 'ru' | 'en';
  phoneDefaultCountry: 'RU' | 'US';
  hasDesktopApp: boolean;
  hasMobileApp: boolean;
  /** The private scheme of the brand's own applications, with its colon; null for a brand without any. */
  appScheme: string | null;
  appStagingScheme: string | null;
  board: 'miro';
  /** Whether the page for unsupported browsers offers the knowledge base. */
  knowledgeBase: boolean;
  /** Address of the picture behind whole pages. */
  PageBack?: string;
  IconLight: Picture;
  IconDark: Picture;
  LogoLight: Picture;
  LogoDark: Picture;
  LogoMaxLight: Picture;
  LogoMaxDark: Picture;
  planDescriptions: PlanDescriptions;
  /** Plans that the notice of an expiring plan renews in place. */
  plansCanBeProlonged: readonly PlanId[];
  freePlanAlias: PlanId;
  /** Plans that are sold in the support chat and not on the plans page. */
  onlyThroughSupport: readonly PlanId[];
  urls: { agreement: string; privacy: string };
  recommendedBrowsers: readonly RecommendedBrowser[];
  /** Palette colours that the brand replaces. */
  colors?: Partial<Record<ThemeId, Partial<Palette>>>;
  /** Presents the plans with the experiment's texts, or again with the usual ones. */
  enablePlansPageABTest?(isEnabled: boolean): void;
}

interface RecommendedBrowser {
  name: string;
  downloadLink: string;
  /** Address of an 80 by 80 picture. */
  icon: string;
}

const { webAppDomains, browserDownloads } = settings;

const chrome: RecommendedBrowser = { name: 'Chrome', downloadLink: browserDownloads.chrome, icon: chromeIcon };
const edge: RecommendedBrowser = { name: 'EDGE', downloadLink: browserDownloads.edge, icon: edgeIcon };
const yandex: RecommendedBrowser = { name: 'Yandex Browser', downloadLink: browserDownloads.yandex, icon: yandexIcon };

const skarnovetic: BrandConfig = {
  name: 'common.brand.skarnovetic',
  webAppDomain: webAppDomains.skarnovetic,
  company: 'common.company.skarnovetic',
  pageTitle: 'common.pageTitle.skarnovetic',
  language: 'ru',
  phoneDefaultCountry: 'RU',
  hasDesktopApp: true,
  hasMobileApp: true,
  appScheme: 'skarnovetic:',
  appStagingScheme: 'skarnovetic-stage:',
  board: 'miro',
  knowledgeBase: true,
  PageBack: skarnoveticPageBack,
  IconLight: picture(skarnoveticIconLight),
  IconDark: picture(skarnoveticIconDark),
  LogoLight: picture(skarnoveticLogoLight),
  LogoDark: picture(skarnoveticLogoDark),
  LogoMaxLight: picture(skarnoveticLogoMaxLight),
  LogoMaxDark: picture(skarnoveticLogoMaxDark),
  planDescriptions: skarnoveticPlanDescriptions,
  plansCanBeProlonged: [],
  freePlanAlias: PlanId.free,
  onlyThroughSupport: [
    PlanId.enterprise_feb17,
    PlanId.personal_feb1925_1m,
    PlanId.personal_feb1925_12m,
    PlanId.business_mar1125_1m,
    PlanId.business_mar1125_12m,
  ],
  urls: { agreement: `${PRODUCT_SITE_ORIGIN}/agreement`, privacy: `${PRODUCT_SITE_ORIGIN}/privacy` },
  recommendedBrowsers: [chrome, yandex],
};

const dravilonethLogoPicture = picture(dravilonethLogo);

const draviloneth: BrandConfig = {
  name: 'common.brand.draviloneth',
  webAppDomain: webAppDomains.draviloneth,
  company: 'common.company.draviloneth',
  pageTitle: 'common.pageTitle.draviloneth',
  language: 'en',
  phoneDefaultCountry: 'US',
  hasDesktopApp: false,
  hasMobileApp: false,
  appScheme: null,
  appStagingScheme: null,
  board: 'miro',
  knowledgeBase: false,
  IconLight: picture(dravilonethIconLight),
  IconDark: picture(dravilonethIconDark),
  LogoLight: dravilonethLogoPicture,
  LogoDark: dravilonethLogoPicture,
  LogoMaxLight: dravilonethLogoPicture,
  LogoMaxDark: dravilonethLogoPicture,
  planDescriptions: dravilonethPlanDescriptions,
  plansCanBeProlonged: [
    PlanId.personal_nov1323_1m,
    PlanId.personal_nov1323_12m,
    PlanId.business_nov1323_1m,
    PlanId.business_nov1323_12m,
    PlanId.team_nov1323_1m,
    PlanId.team_nov1323_12m,
  ],
  freePlanAlias: PlanId.free,
  onlyThroughSupport: [PlanId.enterprise_feb17, PlanId.business_mar1125_1m, PlanId.business_mar1125_12m],
  urls: { agreement: `${PRODUCT_SITE_ORIGIN}/terms_of_use`, privacy: `${PRODUCT_SITE_ORIGIN}/privacy` },
  recommendedBrowsers: [chrome, edge],
};

const vortaxelIconPicture = picture(vortaxelIcon);

const vortaxel: BrandConfig = {
  name: 'common.brand.vortaxel',
  webAppDomain: webAppDomains.vortaxel,
  company: 'common.company.vortaxel',
  pageTitle: 'common.pageTitle.vortaxel',
  language: 'ru',
  phoneDefaultCountry: 'RU',
  hasDesktopApp: true,
  hasMobileApp: true,
  appScheme: 'vortaxel:',
  appStagingScheme: 'vortaxel-stage:',
  board: 'miro',
  knowledgeBase: true,
  IconLight: vortaxelIconPicture,
  IconDark: vortaxelIconPicture,
  LogoLight: picture(vortaxelLogoLight),
  LogoDark: picture(vortaxelLogoDark),
  LogoMaxLight: picture(vortaxelLogoMaxLight),
  LogoMaxDark: picture(vortaxelLogoMaxDark),
  planDescriptions: vortaxelPlanDescriptions,
  plansCanBeProlonged: [PlanId.vortaxel_personal_jan01_1m, PlanId.vortaxel_personal_may01_1m],
  freePlanAlias: PlanId.vortaxel_free,
  onlyThroughSupport: [PlanId.vortaxel_enterprise],
  urls: { agreement: `${PRODUCT_SITE_ORIGIN}/agreement`, privacy: `${PRODUCT_SITE_ORIGIN}/privacy` },
  recommendedBrowsers: [chrome, yandex],
  enablePlansPageABTest(isEnabled) {
    vortaxel.planDescriptions = isEnabled ? vortaxelPlanDescriptionsABTest : vortaxelPlanDescriptions;
  },
};

const trovemund: BrandConfig = {
  ...skarnovetic,
  name: 'Trovemund',
  knowledgeBase: false,
  IconLight: emptyPicture,
  IconDark: emptyPicture,
  LogoLight: emptyPicture,
  LogoDark: emptyPicture,
  LogoMaxLight: emptyPicture,
  LogoMaxDark: emptyPicture,
  colors: {
    [ThemeId.light]: {
      primary: '#011716',
      bgContrast: '#011716CC',
      primaryTransparency: '#011716CC',
      accentBase: '#0E948C',
      accent03: '#0E948C',
      accent04: '#0E948C',
      accent05: '#343643',
    },
    [ThemeId.dark]: {
      bg: '#011811',
      bgContrast: '#011716CC',
      accentBase: '#2CC5BC',
      accent01: '#343643',
      accent02: '#525566',
      accent03: '#2CC5BC',
      accent04: '#2CC5BC',
      accent05: '#F1F1F4',
    },
  },
};

export const brandConfigs = { skarnovetic, draviloneth, vortaxel, trovemund };
