/*
 * Renders buttons that each raise one sort of toast, so that looks and options can be compared.
 * The click handlers call the toast functions directly, and nothing about a toast is kept in this
 * component. The one value it reads from outside is the sharing flag in uiStore, which a button
 * here also flips. A box at the bottom holds GridSnackbar.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { GridSnackbar } from '#ui-kit/components/Snackbar/GridSnackbar.tsx';
import {
  showErrorToast,
  showGridToast,
  showInfoToast,
  showNotice,
  showSuccessToast,
  showTopCenterError,
  showTopCenterWarning,
  showWarningToast,
} from '#ui-kit/toasts.tsx';
import { Specimen } from '../Specimen.tsx';

/**
 * Each key becomes the button's text, its React key, part of its id and part of the message. The
 * entry info gives the id "kit-toast-info" and the message "Something of kind info". A new entry
 * here adds a button with no other change.
 */
const kinds = { info: showInfoToast, success: showSuccessToast, warning: showWarningToast, error: showErrorToast };

/** The application around this page holds the places where the toasts appear. */
const Toasts = observer(() => {
  // The flag belongs to the store and not to this component, so flipping it here changes it for
  // every other reader of the same store.
  const { uiStore } = useStores();
  // Read during render, inside observer, so that a change of the observable flag renders the
  // button again with its new text and selected state. The click handler then sets the opposite of
  // the value last rendered.
  const isSharing = uiStore.isDesktopAppSharingActive;
  // The box around GridSnackbar is positioned relative, which makes it the frame for anything
  // inside that is placed absolutely. Without that, such content would be laid out against some
  // ancestor further up.
  return (
    <>
      <Specimen of="Common">
        {Object.entries(kinds).map(([kind, show]) => (
          <IconButton
            key={kind}
            id={`kit-toast-${kind}`}
            text={kind}
            onClick={() => show(`Something of kind ${kind}`)}
          />
        ))}
        <IconButton
          id="kit-two-toasts"
          text="Two at once"
          onClick={() => {
            // Both calls run in one click, with nothing awaited between them, to show how two
            // toasts share the place. They carry the same autoClose.
            showInfoToast('The first', { autoClose: 1000 });
            showInfoToast('The second', { autoClose: 1000 });
          }}
        />
        <IconButton
          id="kit-toast-button"
          text="With a button"
          onClick={() =>
            showWarningToast('Your microphone is off, and somebody is asking you', {
              autoClose: false,
              closeButton: true,
              buttonProps: { text: 'Turn on', size: 'small' },
            })
          }
        />
        <IconButton
          id="kit-toast-wide"
          text="Fixed width"
          onClick={() =>
            showSuccessToast('The administrators have enabled grid control for all participants', {
              withWidth: { width: 280 },
            })
          }
        />
      </Specimen>
      <Specimen of="Top centre, default, over the grid">
        <IconButton
          id="kit-top-warning"
          text="Warning"
          onClick={() => showTopCenterWarning('The connection is slow')}
        />
        <IconButton id="kit-top-error" text="Error" onClick={() => showTopCenterError('The call ends in 5 minutes')} />
        <IconButton
          id="kit-sharing"
          text={isSharing ? 'Sharing' : 'Not sharing'}
          isSelected={isSharing}
          onClick={() => uiStore.setIsDesktopAppSharingActive(!isSharing)}
        />
        <IconButton id="kit-toast-default" text="Default" onClick={() => showNotice('Nothing special')} />
        <IconButton
          id="kit-toast-grid"
          text="Grid"
          onClick={() =>
            showGridToast('You have been given remote control', {
              closeButton: true,
              buttonProps: { text: 'OK', size: 'small', variant: 'primary' },
            })
          }
        />
      </Specimen>
      <div style={{ position: 'relative', height: 180, borderRadius: 10, background: 'var(--zk-secondary01)' }}>
        <GridSnackbar />
      </div>
    </>
  );
});

export default Toasts;
