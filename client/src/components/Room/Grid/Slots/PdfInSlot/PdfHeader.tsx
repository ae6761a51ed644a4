/*
 * Renders the bar over a shared PDF, with page steps, a field for a page number, and buttons for
 * the sidebar and for rotation. The current page is read from the store, but a change of it is
 * only asked for through onGoTo; rotation goes to the store directly. What is typed stays in the
 * field's own state until a pause of 300 ms, and gives way as soon as the current page changes.
 */
import ChevronLeft from 'lucide-react/icons/chevron-left';
import ChevronRight from 'lucide-react/icons/chevron-right';
import PanelLeft from 'lucide-react/icons/panel-left';
import RotateCw from 'lucide-react/icons/rotate-cw';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { debounce } from '#shared/timing.ts';
import { VerticalDivider } from '#ui-kit/components/Divider.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Input } from '#ui-kit/components/Input.tsx';
import styles from './PdfInSlot.module.css';

interface PdfHeaderProps {
  fileName: string;
  /** 0 until the file is read. */
  pageCount: number;
  isSidebarShown: boolean;
  onToggleSidebar(): void;
  /** A page that is not there leads to the nearest one. */
  onGoTo(index: number): void;
}

export const PdfHeader = observer(
  ({ fileName, pageCount, isSidebarShown, onToggleSidebar, onGoTo }: PdfHeaderProps) => {
    const { t } = useTranslation();
    const { pdfTrackSharing } = useStores().participantStore;
    // Counts from 0, while the field shows it from 1. Before the file is read pageCount - 1 is -1,
    // so the next button is disabled as well.
    const { currentPage } = pdfTrackSharing;
    return (
      <div className={styles.header}>
        <HeaderButton
          id="sidebar-toggle"
          icon={<Icon of={PanelLeft} />}
          isSelected={isSidebarShown}
          tooltip={t(isSidebarShown ? 'pdf.sidebarHideButton' : 'pdf.sidebarShowButton')}
          onClick={onToggleSidebar}
        />
        <span className={styles.fileName}>{fileName}</span>
        <HeaderButton
          id="prev"
          icon={<Icon of={ChevronLeft} />}
          tooltip={t('pdf.prevPage')}
          disabled={currentPage === 0}
          onClick={() => onGoTo(currentPage - 1)}
        />
        <PageField currentPage={currentPage} pageCount={pageCount} onGoTo={onGoTo} />
        <HeaderButton
          id="next"
          icon={<Icon of={ChevronRight} />}
          tooltip={t('pdf.nextPage')}
          disabled={currentPage >= pageCount - 1}
          onClick={() => onGoTo(currentPage + 1)}
        />
        <span className={styles.pageCount}>{t('pdf.pageOf', { total: pageCount })}</span>
        <VerticalDivider margin={4} />
        <HeaderButton
          id="rotate"
          icon={<Icon of={RotateCw} />}
          tooltip={t('pdf.rotate')}
          onClick={() => pdfTrackSharing.rotateClockwise()}
        />
      </div>
    );
  },
);

interface HeaderButtonProps {
  id: string;
  icon: ReactNode;
  tooltip: string;
  isSelected?: boolean;
  disabled?: boolean;
  onClick(): void;
}

/**
 * The props are spread last and whole, so isSelected reaches IconButton too. A button that is not
 * selected gets the clear variant.
 */
const HeaderButton = (props: HeaderButtonProps) => (
  <IconButton size="small" subVariant={props.isSelected ? undefined : 'clear'} className={styles.button} {...props} />
);

/** Holds what is typed until it is a page. */
const PageField = ({
  currentPage,
  pageCount,
  onGoTo,
}: Pick<PdfHeaderProps, 'pageCount' | 'onGoTo'> & { currentPage: number }) => {
  const { t } = useTranslation();
  // Null means that nothing is typed and the current page is shown. An empty string counts as
  // typed, so the field can be cleared.
  const [typed, setTyped] = useState<string | null>(null);
  const [shownPage, setShownPage] = useState(currentPage);
  // Set while rendering, not in an effect: React then renders again at once, and the old text is
  // never seen beside the new page.
  if (shownPage !== currentPage) {
    setShownPage(currentPage);
    setTyped(null);
  }
  // Made once, since a new one for each render would have a timer of its own. The jump is passed
  // in as an argument, so typing 1 and then 12 quickly leads only to page 12.
  const goSoon = useMemo(() => debounce((go: () => void) => go(), 300), []);
  useEffect(() => goSoon.cancel, [goSoon]);

  return (
    <Input
      id="page"
      variant="small"
      inputMode="numeric"
      inputElementProps={{ id: 'input-element-page' }}
      inputContainerProps={{ id: 'input-container-page' }}
      aria-label={t('pdf.pageOf', { total: pageCount })}
      className={styles.pageField}
      value={typed ?? String(currentPage + 1)}
      onChange={({ target: { value } }) => {
        setTyped(value);
        const page = Number(value);
        // Number turns blank text into 0, hence the check with trim; 2.5 and letters are ignored
        // too. Typing 7 asks for index 6, and typing 0 asks for -1, which onGoTo has to bring into
        // range.
        goSoon(() => {
          if (value.trim() && Number.isInteger(page) && pageCount) onGoTo(page - 1);
        });
      }}
      onBlur={() => setTyped(null)}
    />
  );
};
