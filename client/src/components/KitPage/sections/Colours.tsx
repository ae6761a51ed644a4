/*
 * Renders the brand marks of the current theme, a swatch for each palette key, and 49 numbered
 * samples in the avatar colours. The lists of avatar keys and samples are computed once, when the
 * module loads.
 */
import { useTheme } from '../../../ui-kit/AppliedTheme.tsx';
import { FigmaTypography } from '../../../ui-kit/components/FigmaTypography.tsx';
import { colors, paletteKeys } from '../../../ui-kit/palettes.ts';
import { Specimen } from '../Specimen.tsx';
import styles from './Colours.module.css';

const avatarKeys = paletteKeys.filter((key) => key.startsWith('avatar'));
/**
 * Colours repeat in turn when there are fewer keys than people: with 10 keys, index 12 takes key
 * 2. The assertion relies on at least one key starting with `avatar`.
 */
const people = Array.from({ length: 49 }, (_, index) => colors[avatarKeys[index % avatarKeys.length]!]);

const Colours = () => {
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
        {people.map((color, index) => (
          <span key={index} className={styles.person} style={{ background: color }}>
            {index + 1}
          </span>
        ))}
      </Specimen>
    </>
  );
};

export default Colours;
