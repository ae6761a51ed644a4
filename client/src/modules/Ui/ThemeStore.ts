import { action, computed, observable } from 'mobx';
import { ThemeId } from '#ui-kit/constants.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { logger } from '../Telemetry/logger.ts';
import type { UserSettings } from '../User/UserSettings.ts';

/** Which colour theme the person wants. `ThemeProvider` shows it. */
export class ThemeStore {
  /** The choice for this page's life. */
  @observable private accessor _type: ThemeId = ThemeId.auto;
  @observable private accessor themeFromUrlParam: ThemeId | null = null;

  constructor(private readonly userSettings: Pick<UserSettings, 'theme' | 'setTheme' | 'load'>) {}

  /** The theme in force: what the person chose, else what the page's address asks for, else the page's own choice. */
  @computed get type(): ThemeId {
    return this.savedTheme ?? this.themeFromUrlParam ?? this._type;
  }

  async init() {
    await this.userSettings.load();
    if (this.savedTheme) this.setTheme(this.savedTheme);
    else this.setThemeFromUrlParam();
  }

  /** The person's own choice, kept for later visits. */
  changeTheme(id: ThemeId) {
    this.setTheme(id);
    this.userSettings.setTheme(id);
  }

  @action setTheme(id: ThemeId) {
    this._type = id;
  }

  @action setThemeFromUrlParam() {
    const name = getQueryParam('theme');
    if (!name) return;
    if (!Object.hasOwn(ThemeId, name)) {
      logger.warn(`Theme: unknown theme ${name}`, { case: 'setThemeFromUrlParam' });
      return;
    }
    this.themeFromUrlParam = ThemeId[name as keyof typeof ThemeId];
  }

  getSystemTheme() {
    return matchMedia('(prefers-color-scheme: dark)').matches ? ThemeId.dark : ThemeId.light;
  }

  private get savedTheme() {
    return this.userSettings.theme as ThemeId | null;
  }
}
