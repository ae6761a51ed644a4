/*
 * Shows what depends on the theme and the palette: the brand images of the current theme, a swatch
 * for each palette key, and a crowd of avatars with generated names.
 */
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { Avatar } from '#ui-kit/components/Avatar.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { colors, paletteKeys } from '#ui-kit/palettes.ts';
import { Specimen } from '../Specimen.tsx';
import styles from './Colours.module.css';

/** Names of all lengths, so that every colour comes. */
const people = Array.from({ length: 49 }, (_, index) => String.fromCharCode(65 + (index % 26)).padEnd(index + 1, 'a'));

/**
 * Index 0 gives "A" and index 26 gives "A" padded with "a" to 27 characters. Lengths run from 1 to
 * 49 without repeating, so a name can serve as a React key.
 */
const Colours = () => {
  // The images are components taken from the theme, so this must be rendered where useTheme can
  // supply one.
  const { Icon, Logo, LogoMax } = useTheme();
  return (
    <>
      <Specimen of="Brand">
        <Icon />
        <Logo />
        <LogoMax />
      </Specimen>
      <ul className={styles.palette}>
        {paletteKeys.map((key) => (
          <li key={key}>
            <span className={styles.swatch} style={{ background: colors[key] }} />
            <FigmaTypography size="label-text-medium">{key}</FigmaTypography>
          </li>
        ))}
      </ul>
      <Specimen of="49 people">
        {people.map((name) => (
          <Avatar key={name} userName={name} fixedSize avatarSize={40} />
        ))}
      </Specimen>
    </>
  );
};

export default Colours;
