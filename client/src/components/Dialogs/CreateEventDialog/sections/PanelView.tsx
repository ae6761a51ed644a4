import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useFormState } from 'react-hook-form';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DialogFromBottom } from '#ui-kit/components/DialogFromBottom.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import type { EventType } from '../eventTypes.ts';
import styles from './sections.module.css';

export interface SectionProps {
  event: EventType;
  /** Back to the menu, on a phone. */
  onClose(): void;
}

interface PanelViewProps {
  title: string;
  children: ReactNode;
  onClose(): void;
}

/** The frame of a section: beside the menu, or on a phone over it until what was entered holds. */
export const PanelView = observer(({ title, children, onClose }: PanelViewProps) => {
  const { isCompact } = useStores().uiStore;
  const { isValid } = useFormState();
  if (isCompact) {
    return (
      <DialogFromBottom isVisible showSwipeIndicator title={title} canClose={isValid} onClose={onClose}>
        <div className={styles.settings}>{children}</div>
      </DialogFromBottom>
    );
  }
  return (
    <section className={styles.panel}>
      <FigmaTypography size="h3" as="h3">
        {title}
      </FigmaTypography>
      <div className={styles.settings}>{children}</div>
    </section>
  );
});
