import { t } from '#locales/i18n.ts';
import { CLIENT_BRAND_KEY, getClientBrand } from '#shared/deployment.ts';
import { removeSessionStorageItem } from '#shared/storage.ts';
import type { BrandConfig } from './brandConfigs.ts';
import { getBrandConfig } from './getBrandConfig.ts';

/**
 * The current brand's record, for code that can't load without it. It runs before any error page of the application
 * can: a link with a misspelled brand gets a plain page here, and the tab forgets the name.
 */
export function requireBrandConfig(): BrandConfig {
  try {
    return getBrandConfig();
  } catch (error) {
    showErrorPage(`${(error as Error).message}: ${getClientBrand()}`);
    removeSessionStorageItem(CLIENT_BRAND_KEY);
    throw error;
  }
}

function showErrorPage(reason: string) {
  const title = document.createElement('h1');
  title.textContent = t('errors.somethingWentWrong');
  title.style.cssText = 'font-size: 24px; margin: 0';

  const explanation = document.createElement('p');
  explanation.textContent = reason;
  explanation.style.cssText = 'margin: 12px 0 24px; overflow-wrap: anywhere';

  const wayOn = document.createElement('a');
  wayOn.textContent = t('common.openHomePage');
  wayOn.href = '/';
  wayOn.style.color = 'inherit';

  const page = document.createElement('main');
  page.append(title, explanation, wayOn);
  page.style.cssText =
    'min-height: 100vh; display: grid; place-content: center; justify-items: center; padding: 24px;' +
    'box-sizing: border-box; text-align: center; font: 16px/24px system-ui, sans-serif;' +
    'color-scheme: light dark; background: Canvas; color: CanvasText';

  document.body.style.margin = '0';
  document.body.replaceChildren(page);
}
