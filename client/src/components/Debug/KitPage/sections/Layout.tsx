/*
 * Lines up the three flex helpers on the same set of boxes, then shows the loader in its default
 * size and at 48.
 */
import { Flex, FlexCenterColumnGap, FlexCenterSpaceBetween } from '#ui-kit/components/Flex.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { Specimen } from '../Specimen.tsx';

/**
 * The sizes differ so that vertical alignment can be seen. Each size is also the React key, so two
 * equal boxes would clash.
 */
const boxes = [24, 40, 32].map((size) => (
  <span key={size} style={{ width: size, height: size, borderRadius: 6, background: colors.accent02 }} />
));

const Layout = () => (
  <>
    <Specimen of="Flex, FlexCenterColumnGap, FlexCenterSpaceBetween">
      <Flex gap={8}>{boxes}</Flex>
      <FlexCenterColumnGap>{boxes}</FlexCenterColumnGap>
      <FlexCenterSpaceBetween style={{ width: 240 }}>{boxes}</FlexCenterSpaceBetween>
    </Specimen>
    <Specimen of="Loader">
      <Loader enabled />
      <Loader enabled size={48} />
    </Specimen>
  </>
);

export default Layout;
