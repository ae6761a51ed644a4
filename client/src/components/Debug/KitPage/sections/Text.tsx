/*
 * Renders text specimens: one line in Latin and Cyrillic for each listed size, then the special
 * cases. These are an unknown size nested in a known one, a text cut to two lines, kept line
 * breaks, and the ready-made headings.
 */
import { FigmaTypography, FigmaTypographyBR } from '#ui-kit/components/FigmaTypography.tsx';
import { Typography } from '#ui-kit/components/Typography.tsx';
import type { TypographySize } from '#ui-kit/typography.ts';
import { Specimen } from '../Specimen.tsx';

/**
 * Each name serves as size, specimen title and React key, so a name may stand here only once.
 */
const sizes: TypographySize[] = [
  'h1',
  'h2',
  'h3',
  'main-text-light',
  'main-text-medium',
  'main-text-bold',
  'main-link',
  'label-text-medium',
  'label-text-bold',
  'inherit',
];

/**
 * The space at the end of the sentence keeps the three copies apart.
 */
const longText =
  'A text that is longer than its place is cut after the second line, wherever the word happens to end. '.repeat(3);

/**
 * The cast to TypographySize lets 'unknown' past the type check, so that the fallback can be seen.
 * The h3 around it gives that text a look to take over.
 */
const Text = () => (
  <>
    {sizes.map((size) => (
      <Specimen key={size} of={size}>
        <FigmaTypography size={size} as="span">
          Weekly sync — Планёрка в четверг, 10:30
        </FigmaTypography>
      </Specimen>
    ))}
    <Specimen of="An unknown preset, inside h3">
      <FigmaTypography size="h3">
        <FigmaTypography id="kit-unknown-preset" size={'unknown' as TypographySize}>
          Looks as the text around it
        </FigmaTypography>
      </FigmaTypography>
    </Specimen>
    <Specimen of="Two lines at most">
      <FigmaTypography as="div" multilineWithEllipsis={2} style={{ maxWidth: 360 }}>
        {longText}
      </FigmaTypography>
    </Specimen>
    <Specimen of="Line breaks kept">
      <FigmaTypographyBR text={'First line\nSecond line'} />
    </Specimen>
    <Specimen of="H1, H2, H3">
      <div>
        <Typography.H1>Heading one</Typography.H1>
        <Typography.H2>Heading two</Typography.H2>
        <Typography.H3>Heading three</Typography.H3>
      </div>
    </Specimen>
  </>
);

export default Text;
