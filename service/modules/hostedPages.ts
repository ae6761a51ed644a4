/*
 * Turns a table of paths into GET routes under one prefix, each drawing the same small page with
 * its own phrase. The language is chosen anew for each request, so a further page needs nothing
 * but an entry in the table.
 */
import type { Answer, CreateModule, ServiceRequest } from '../http/module.ts';
import { page } from '../outside/boards.ts';

/** Stands where links lead out of the client, and says what the hosted service has there. */
export const hostedPages: CreateModule = () => ({
  routes: Object.entries(places).map(([path, place]) => ({
    method: 'GET',
    path: `/hosted/${path}`,
    handle: (request) => draw(place, request),
  })),
});

/** In English and in Russian. */
type Place = readonly [string, string];

/**
 * Shared by two paths of the table below.
 */
const terms: Place = ['its terms of use', 'условия использования'];
/**
 * Keys are route patterns, so they may hold parameters and wildcards. Each phrase completes the
 * sentence in draw and goes in as markup, which is what makes the links in it work.
 */
const places: Record<string, Place> = {
  site: [
    'its public site, where people <a href="/auth/signup">sign up</a>',
    'сайт, на котором можно <a href="/auth/signup">зарегистрироваться</a>',
  ],
  'site/agreement': terms,
  'site/terms_of_use': terms,
  'site/privacy': ['its privacy policy', 'политика конфиденциальности'],
  help: ['its help center', 'центр помощи'],
  'help/article/:number': ['an article of its help center', 'статья центра помощи'],
  statistics: ['the statistics of meetings', 'аналитика встреч'],
  'monitoring/*': ['the state of its media servers', 'состояние медиасерверов'],
  apps: ['its mobile application', 'мобильное приложение'],
  offer: ['the page that the webinar promises', 'страница, которую обещает вебинар'],
};

/**
 * The cookie wins over the header. 'ru-RU,en' gives Russian, 'en,ru' gives English because only
 * the start counts, and with neither the page is English.
 */
function draw([english, russian]: Place, { cookies, headers }: ServiceRequest): Answer {
  // As the client chooses its own.
  const isRussian = (cookies.lang ?? headers['accept-language'] ?? '').startsWith('ru');
  const text = isRussian
    ? `<main lang="ru">Здесь у настоящего сервиса ${russian}. У локального есть только эта страница.</main>`
    : `<main lang="en">Here the hosted service has ${english}. The local one has only this page.</main>`;
  return page('Vortaxel', look + text);
}

/**
 * Goes in front of the text on each page; the colours follow the light or dark scheme of the
 * browser.
 */
const look = `
<meta name="viewport" content="width=device-width, initial-scale=1" />
<link rel="icon" href="/favicon.svg" />
<style>
  :root { color-scheme: light dark; background: light-dark(#fff, #1d1d2c); }
  body { display: grid; place-items: center; }
  main { max-width: 420px; padding: 24px; font-size: 20px; text-align: center; text-wrap: balance; }
</style>`;
