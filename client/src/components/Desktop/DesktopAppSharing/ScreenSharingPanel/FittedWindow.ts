/** Between a menu and the lower edge of the window. */
const GAP_UNDER_POPUP = 16;

interface FittedWindowParts {
  panel: HTMLElement | null;
  toolbar: HTMLElement | null;
}

/** Keeps the window of the desktop application exactly as large as the sharing panel, and as a menu that it opens. */
export class FittedWindow {
  private popup: HTMLElement | null = null;
  private sent: { width: number; height: number } | null = null;

  constructor(private readonly getParts: () => FittedWindowParts) {}

  /** `growOnly`: a window that is large enough in one direction stays as it is. */
  readonly fit = (growOnly = false) => {
    const { panel, toolbar } = this.getParts();
    if (!panel || !toolbar) return;
    const underToolbar = this.popup ? this.popup.offsetHeight + GAP_UNDER_POPUP : 0;
    const { width, height } = (underToolbar ? toolbar : panel).getBoundingClientRect();
    const size = { width: Math.round(width), height: Math.round(height) + underToolbar };
    if (growOnly && this.sent && (this.sent.width > size.width || this.sent.height > size.height)) return;
    this.sent = size;
    void globalThis.desktopApi?.setMainWindowSize({ ...size, canResize: false });
  };

  /** Makes room for what opens over the page, until the returned function is called. */
  watchPopups(): () => void {
    const root = document.getElementById('root');
    if (!root) throw new Error('Root DOM element not found');
    const children = new MutationObserver((changes) => {
      for (const { addedNodes, removedNodes } of changes) {
        const added = [...addedNodes].find(isPopup);
        if (added) {
          this.popup = added;
          this.fit(true);
        } else if ([...removedNodes].some(isPopup)) {
          this.popup = null;
          this.fit();
        }
      }
    });
    children.observe(root, { childList: true });
    // Menus close when the window changes its size; this one does so for their sake.
    const keepOpen = (event: Event) => {
      if (this.popup) event.stopImmediatePropagation();
    };
    window.addEventListener('resize', keepOpen, { capture: true });
    return () => {
      children.disconnect();
      window.removeEventListener('resize', keepOpen, { capture: true });
      this.popup = null;
    };
  }
}

const isPopup = (node: Node): node is HTMLElement => node instanceof HTMLElement && node.classList.contains('popup');
