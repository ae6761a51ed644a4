/** Between a menu and the lower edge of the window. */
const GAP_UNDER_POPUP = 16;
/** Between two notices, and twice below the last one. */
const NOTICE_GAP = 8;

interface FittedWindowParts {
  panel: HTMLElement | null;
  toolbar: HTMLElement | null;
}

/**
 * Keeps the window of the desktop application exactly as large as the sharing panel, with room below for the notices of
 * the moment and for a menu that it opens.
 */
export class FittedWindow {
  private popup: HTMLElement | null = null;
  private sent: { width: number; height: number } | null = null;

  constructor(private readonly getParts: () => FittedWindowParts) {}

  /** `growOnly`: a window that is large enough in one direction stays as it is. */
  readonly fit = (growOnly = false) => {
    const { panel, toolbar } = this.getParts();
    if (!panel || !toolbar) return;
    const { popup } = this;
    // A menu needs only the toolbar behind it, or what else it belongs to.
    const above = popup ? (panel.querySelector('[popup-open]') ?? toolbar) : panel;
    const below = popup ? popup.offsetHeight + GAP_UNDER_POPUP : noticesHeight();
    const size = {
      width: Math.round((popup ? toolbar : panel).getBoundingClientRect().width),
      height: Math.round(Math.max(above.getBoundingClientRect().bottom, toolbar.offsetHeight)) + below,
    };
    if (growOnly && this.sent && (this.sent.width > size.width || this.sent.height > size.height)) return;
    this.sent = size;
    void globalThis.desktopApi?.setMainWindowSize({ ...size, canResize: false });
  };

  /** Makes room for what opens over the page, until the returned function is called. */
  watchPopups(): () => void {
    const root = document.getElementById('root');
    if (!root) throw new Error('Root DOM element not found');
    const children = new MutationObserver(() => {
      // The one before may still be fading out.
      const popup = [...root.children].findLast(isPopup) ?? null;
      if (popup === this.popup) return;
      this.popup = popup;
      this.fit(!!popup);
    });
    children.observe(root, { childList: true });
    const notices = new MutationObserver(() => this.fit());
    for (const place of noticePlaces()) notices.observe(place, { childList: true, subtree: true });
    // Menus close when the window changes its size; this one does so for their sake.
    const keepOpen = (event: Event) => {
      if (this.popup) event.stopImmediatePropagation();
    };
    window.addEventListener('resize', keepOpen, { capture: true });
    return () => {
      children.disconnect();
      notices.disconnect();
      window.removeEventListener('resize', keepOpen, { capture: true });
      this.popup = null;
    };
  }
}

const noticePlaces = () => document.querySelectorAll('.Toastify');

/** Of all that are seen, one below the other, but for those in a tile of the panel. */
function noticesHeight() {
  const heights = [...document.querySelectorAll<HTMLElement>('.Toastify__toast')]
    .filter((notice) => !notice.closest('#panel') && getComputedStyle(notice).visibility !== 'hidden')
    .map(({ offsetHeight }) => offsetHeight + NOTICE_GAP);
  return heights.length && heights.reduce((sum, height) => sum + height, 2 * NOTICE_GAP);
}

const isPopup = (node: Node): node is HTMLElement => node instanceof HTMLElement && node.classList.contains('popup');
