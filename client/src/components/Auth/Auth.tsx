/*
 * Wraps the pages with effects that start the session, follow sign-outs and session changes of
 * other tabs, and redirect once the stores know enough. The redirects are autoruns, because the
 * sign-in state and the ownership of the space may become known long after mounting. The image
 * cropper is rendered beside the pages and opens from the UI store's state.
 */
import { autorun } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, Suspense, useEffect, useEffectEvent } from 'react';
import { useRedirectToPlansPage } from '#hooks/useRedirectToPlansPage.ts';
import { SESSION_CHANGED_KEY, SIGNED_OUT_KEY } from '#modules/Auth/AuthStore.ts';
import { isChatPopup } from '#modules/Chat/chatWindows.ts';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { hasQueryParam, urlQueryService } from '#shared/urlQueryService.ts';
import { OverlayBoundary } from '#ui-kit/components/OverlayBoundary.tsx';
import { getBrowserAuthSuccessPath } from './getBrowserAuthSuccessPath.ts';
import { startSession } from './startSession.ts';

const ImageCropper = lazyWithRetry(async () => ({
  default: (await import('../Dialogs/ImageCropper/ImageCropper.tsx')).ImageCropper,
}));

/** Around all pages: begins the session, and leads on those who came to sign in for an application or to see prices. */
export const Auth = ({ children }: { children: ReactNode }) => {
  const { authStore, spaceStore } = useStores();
  const { redirectToPlansPage } = useRedirectToPlansPage();

  useEffect(() => void startSession(authStore), [authStore]);

  useEffect(() => {
    // It ends with the call that it belongs to.
    if (isChatPopup()) return;
    // Browsers send storage events only to the other documents of the same origin, so a tab does
    // not hear its own writes here.
    const notice = ({ key }: StorageEvent) => {
      if (key === SIGNED_OUT_KEY) void authStore.noticeSignOut();
      if (key === SESSION_CHANGED_KEY) void authStore.noticeSessionChange();
    };
    window.addEventListener('storage', notice);
    return () => window.removeEventListener('storage', notice);
  }, [authStore]);

  useEffect(
    () =>
      autorun(() => {
        // The path is asked for only once somebody is signed in; until then the autorun ends here
        // and waits for isUser to change.
        const successPath = authStore.isUser && getBrowserAuthSuccessPath();
        if (!successPath) return;
        urlQueryService.removeParamsFromUrl('redirect_uri');
        redirectTo(successPath);
      }),
    [authStore],
  );

  // An effect event sees the latest redirectToPlansPage without being a dependency, so a new
  // function does not restart the autorun. The parameter goes before the redirect.
  const showPrice = useEffectEvent(() => {
    // Whoever comes back to the space has seen them.
    urlQueryService.removeParamsFromUrl('showPrice');
    redirectToPlansPage();
  });
  useEffect(
    () =>
      autorun(() => {
        if (spaceStore.isSpaceOwner && hasQueryParam('showPrice')) showPrice();
      }),
    [spaceStore],
  );

  return (
    <>
      {children}
      <Cropping />
    </>
  );
};

/**
 * An observer of its own, so that opening the cropper renders this part and not the component
 * around the pages. The cropper's code is needed only once it is open.
 */
const Cropping = observer(() => {
  const { uiStore } = useStores();
  const isOpen = Boolean(uiStore.imageCropperState);
  return (
    <OverlayBoundary isOpen={isOpen} close={() => uiStore.closeImageCropper()}>
      <Suspense>{isOpen && <ImageCropper />}</Suspense>
    </OverlayBoundary>
  );
});
