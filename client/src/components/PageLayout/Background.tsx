import { useTheme } from '#ui-kit/AppliedTheme.tsx';

/** The brand's picture behind a whole page. Few brands have one. */
export const Background = () => {
  const { PageBack } = useTheme();
  if (!PageBack) return null;
  return (
    <div
      style={{
        position: 'fixed',
        inset: 0,
        zIndex: 0,
        background: `url("${PageBack}") center / cover no-repeat`,
        pointerEvents: 'none',
      }}
    />
  );
};
