/**
 * Every address, key and switch of the build.
 *
 * One build runs everywhere: whoever serves the page (the local service, the desktop host, a deployment) may fill the
 * JSON element `#settings` of `index.html` with the values that differ from these defaults. Origins are whole
 * ("https://api.example", without a slash at the end), so that a local run can use http on localhost.
 */
const defaults = {
  apiOrigin: 'https://api.vortaxel.example',
  analyticsOrigin: 'https://analytics.vortaxel.example',
  signalingOrigin: 'https://signaling.vortaxel.example',
  realtimeOrigin: 'https://realtime.vortaxel.example',
  /** Base address of the text chat's own API. */
  chatApiUrl: 'https://chat.vortaxel.example/v1/chat',

  /** Where the web client stands, when that is not where this page does: the desktop application shows its own copy. */
  webOrigin: '',
  /** The product's public site; its host is the product domain. */
  productOrigin: 'https://vortaxel.example',
  /** Where the pages of that site stand, without a slash at the end, when that is not at its origin. */
  productSite: '',
  makerDomain: 'skarnovetic.example',
  /** Host of each brand's web application. */
  webAppDomains: {
    vortaxel: 'app.vortaxel.example',
    skarnovetic: 'skarnovetic.vortaxel.example',
    draviloneth: 'draviloneth.vortaxel.example',
  },
  /** Where people get a browser that the client supports. */
  browserDownloads: {
    chrome: 'https://www.google.com/chrome/',
    edge: 'https://www.microsoft.com/edge/download',
    yandex: 'https://browser.yandex.ru/',
  },

  /** The number of the iOS application in its store: Safari offers it on the page of a room. */
  appStoreId: '1490000001',
  /** Store pages of the mobile applications. */
  appStoreLink: 'https://apps.vortaxel.example/ios',
  googlePlayLink: 'https://apps.vortaxel.example/android',
  /** Where the payment form of the default provider stands. */
  payFormOrigin: 'https://pay.vortaxel.example',
  /** Under it every seller has a payment form of the same provider: `name.` and this domain. */
  payFormDomain: 'vortaxel.example',
  /** Brings the script and the styles that open such a form over a page. */
  payFormWidgetOrigin: 'https://widget.pay.vortaxel.example',
  /** Whose scripts count visits; errors that come from them are not ours. */
  webAnalyticsDomain: 'yandex.ru',
  /** The share of page loads that report errors, from 0 to 1, as text. */
  errorSampleRate: '0.005',
  /** Takes the items that such pages report, in Rollbar's format. */
  errorTrackerOrigin: 'https://errors.vortaxel.example',
  errorTrackerToken: '5d1c7e90b3f84a26a1d07b64c92e8f35',
  /** Collects events and uncaught errors, in Grafana Faro's format. */
  telemetryOrigin: 'https://telemetry.vortaxel.example',
  telemetryKey: 'q7Lw2Xc9Rt4Vb8Nz1Kp6Hs3Jd5Fg0Ym2Ae7',
  /** Shows the makers how the media service does. */
  monitoringOrigin: 'https://monitoring.vortaxel.example',
  /** The GrowthBook service that switches features. */
  flagsOrigin: 'https://flags.vortaxel.example',
  flagsKey: 'sdk-8Kq3Zt6Wm1Xv9Rb',

  /** The scripts of the captchas, and the keys under which they know this site. */
  googleCaptchaScript: 'https://www.google.com/recaptcha/api.js',
  googleCaptchaKey: '6LdVq7wkTzXo3Rb9Nc5Jm1Hs8Yp4Fg2Wd6Ku0AeQ',
  yandexCaptchaScript: 'https://smartcaptcha.yandexcloud.net/captcha.js',
  yandexCaptchaKey: 'ysc1_m4Tq9Xb2Vn7Kc5Rw8Zj3Hd6Lp1Fs0Gy4Ua9Ie2Ot7Ck5Mv3B',
  /** Has that captcha ask everybody, also those whom it would let pass. */
  isYandexCaptchaTest: true,

  /** What error reports call this distribution of the client. The page's first script reads it. */
  dist: '',
  /** Keeps that script from reporting what fails while the page loads. */
  isBootstrapLogOff: false,
  /** The script and the number of the Yandex Metrica counter. Without them nobody counts. */
  webCounterScript: '',
  webCounterId: 0,
  /** The script of the support chat, and the key under which it knows this site. */
  supportWidgetScript: 'https://cdn.support-widget.example/widget.js',
  supportWidgetKey: '48213-7c0e5a91d3f64b28a6c91e07b5',
  /** The service's own page on which browsers sign in. It comes back with a one-time code. */
  signInPage: 'https://auth.vortaxel.example/sign-in',
  /**
   * Hands a sign-in also to an address of the person's own machine, where a desktop application that was started from its
   * sources waits for it. For a local service only: anybody may listen there.
   */
  isLoopbackSignInAllowed: false,
  helpSite: 'https://help.vortaxel.example',
  /** The number of its article on access to camera and microphone. */
  devicesHelpArticle: '1014',
  /** The number of its article on networks and programs that block calls. */
  blockedConnectionHelpArticle: '1021',
  /** Where the statistics of meetings stand, outside this client. */
  analyticsSite: 'https://statistics.vortaxel.example',
  /** On this host the service offers its mobile applications and nothing else. */
  mobileAppsHost: 'get.vortaxel.example',
  /** From this host the mobile applications show pages of the client. */
  inMobileAppHost: 'mobile.vortaxel.example',
  /** Origins of the pages that may frame the client and work the devices of the person in it. */
  embeddingOrigins: [] as string[],
  /** The desktop application's installers stand here, in the folder `vortaxel-desktop`. */
  desktopDownloadsOrigin: 'https://updates.vortaxel.example',
  /** Boards from these hosts, or from hosts under them, may fill a frame. */
  boardHosts: ['miro.com', 'boards.vortaxel.example'],
  /** Pictures of people are drawn from these hosts, from hosts under them, and from that of `apiOrigin`. */
  pictureHosts: ['vortaxel.example'],
  /** Scripts that bring the windows in which people choose a board. */
  miroPickerScript: 'https://miro.com/app/static/boardsPicker.1.0.js',
  microboardPickerScript: 'https://boards.vortaxel.example/embed.js',
  /** The number of our application at Miro. */
  miroClientId: '3458764519837264510',
  /** The video platform that shows live streams and hosted videos, and the two scripts of its player. */
  kinescopeOrigin: 'https://kinescope.io',
  kinescopeApiScript: 'https://player.kinescope.io/latest/iframe.player.js',
  kinescopePlayerScript: 'https://player.kinescope.io/latest/player.js',
  /**
   * Where the maker of the effects kit keeps its script, for installations whose own copy can't be had, and the hash of
   * that file ("sha384-…"). Without the hash it is not run.
   */
  effectsKitOrigin: 'https://cdn.effects-kit.example',
  effectsKitHash: '',
  /** The main host of that video site comes first. */
  rutubeHosts: ['rutube.ru', 'www.rutube.ru'],

  /** Ids of the spaces whose quality events are marked as their organisation's. */
  organisationSpaces: [] as string[],
  /** The domain of the e-mail addresses that the service gives to accounts without a person behind them. */
  anonymousAccountDomain: 'anonymous.vortaxel.example',
  /** Privacy policies that hold besides ours in the spaces of some client firms, by the id of their account. */
  clientPrivacyPolicies: {} as Record<string, string>,

  clientId: String(import.meta.env.VITE_CLIENT_ID),
  clientSecret: String(import.meta.env.VITE_CLIENT_SECRET),

  /** By it the service knows that a call without an account was asked for on our page. Empty, it is not sent. */
  quickCallSign: '',

  /** Waits between the tries of a failed request: the n-th retry waits n times this long. */
  retryDelayMs: 2000,
};

export type Settings = typeof defaults;

export const settings: Readonly<Settings> = { ...defaults, ...settingsOfThePage() };

function settingsOfThePage(): Partial<Settings> {
  const text = globalThis.document?.getElementById('settings')?.textContent?.trim();
  return text ? (JSON.parse(text) as Partial<Settings>) : {};
}
