import Moon from 'lucide-react/icons/moon';
import Sun from 'lucide-react/icons/sun';
import type { ComponentType } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ThemeId } from '#ui-kit/constants.ts';
import styles from './KitPage.module.css';

/**
 * Every piece of the kit in its states, for developers and for checks in a browser. Each file in `sections/` is a section
 * named after it: its default export draws the specimens.
 */
const sections = Object.entries(
  import.meta.glob<ComponentType>('./sections/*.tsx', { eager: true, import: 'default' }),
).map(([file, Section]) => ({ name: file.slice('./sections/'.length, -'.tsx'.length), Section }));

// Made once, so that a switch of the theme costs here what it costs in the application.
const allSections = (
  <main className={styles.sections}>
    {sections.map(({ name, Section }) => (
      <section key={name} id={name} className={styles.section}>
        <FigmaTypography size="h2">{name}</FigmaTypography>
        <Section />
      </section>
    ))}
  </main>
);

export const KitPage = () => {
  const { uiStore } = useStores();
  const theme = useTheme();
  const isDark = theme.name === ThemeId.dark;

  return (
    <div className={styles.page}>
      <header className={styles.header}>
        <theme.Logo alt="" />
        <nav className={styles.nav} aria-label="Sections">
          {sections.map(({ name }) => (
            <a key={name} href={`#${name}`}>
              {name}
            </a>
          ))}
        </nav>
        <IconButton
          id="kit-theme"
          subVariant="clear"
          icon={<Icon of={isDark ? Sun : Moon} />}
          aria-label={isDark ? 'Light theme' : 'Dark theme'}
          onClick={() => uiStore.theme.changeTheme(isDark ? ThemeId.light : ThemeId.dark)}
        />
      </header>
      {allSections}
    </div>
  );
};
