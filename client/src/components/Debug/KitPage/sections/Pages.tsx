/*
 * Shows Pagination in several shapes and a Frame with a small sign-in form. Pagination is told
 * which page is active and reports clicks, so each sample goes through Strip, which holds the page
 * number for it.
 */
import { useState } from 'react';
import { Frame } from '#ui-kit/components/Frame.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Input } from '#ui-kit/components/Input.tsx';
import { Pagination, type PaginationProps } from '#ui-kit/components/Pagination.tsx';
import { Specimen } from '../Specimen.tsx';

/**
 * Each Strip has its own state, so turning pages in one leaves the others where they were. The
 * widths differ so that the pages have more or less room.
 */
const Pages = () => (
  <>
    <Specimen of="Pagination: twenty pages, with a counter, on a phone, arrows only, three pages, none">
      <Strip id="kit-pages" width={180} totalPages={20} />
      <Strip width={340} totalPages={20} isCounterVisible counterText="on this page" counterValue={12} />
      <Strip width={240} totalPages={20} isMobile />
      <Strip width={160} totalPages={20} isButtonsOnly />
      <Strip width={240} totalPages={3} />
      <Strip width={100} totalPages={0} />
    </Specimen>
    <Specimen of="Frame">
      <div style={{ width: '100%', height: 400 }}>
        <Frame title="Sign in" logo={<span>Logo</span>}>
          <Input id="kit-frame-email" label="E-mail" fullWidth />
          <IconButton variant="primary" text="Continue" fullWidth />
        </Frame>
      </div>
    </Specimen>
  </>
);

/**
 * The width is taken out of the props because it belongs to the box and not to Pagination. The
 * remaining props are spread first, so a caller cannot override the page or the handlers set after
 * them.
 */
const Strip = ({ width, totalPages = 0, ...props }: PaginationProps & { width: number }) => {
  // Counted from zero. With 20 pages, "next" on page 19 gives min(20, 19) and stays at 19, and
  // "previous" on page 0 gives max(-1, 0) and stays at 0.
  const [page, setPage] = useState(0);
  return (
    <div style={{ width }}>
      <Pagination
        {...props}
        totalPages={totalPages}
        activePage={page}
        onPrev={() => setPage(Math.max(page - 1, 0))}
        onNext={() => setPage(Math.min(page + 1, totalPages - 1))}
        onPageIndicatorClick={setPage}
      />
    </div>
  );
};

export default Pages;
