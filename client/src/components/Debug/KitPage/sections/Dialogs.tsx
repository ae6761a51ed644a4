/*
 * Opens dialogs, sheets, confirmations and free-standing popups from buttons, and prints what
 * their callbacks report. A button puts a name into one shared state, the dialog with that name
 * becomes visible, and its onClose passes a reason that is added to the printed list before the
 * state is emptied. Confirmations writes to the same list through the report callback it is given,
 * while HostPlacements keeps its own state and reports nothing.
 */
import { useState } from 'react';
import { ConfirmDialogProvider, useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { DialogFromBottom } from '#ui-kit/components/DialogFromBottom.tsx';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import type { PopupAlignment } from '#ui-kit/popupPosition.ts';
import { Specimen } from '../Specimen.tsx';

/**
 * One value names what is open, so two of these dialogs cannot be open together; null means that
 * none is. A new dialog needs a name here, a button that sets it and a comparison in its isHidden
 * or isVisible.
 */
type Shown = 'dialog' | 'untitled' | 'corner' | 'growing' | 'page' | 'pageWithHeader' | 'sheet' | null;

const Dialogs = () => {
  // The dialogs stay in the tree while closed and are told by a prop to hide. Most take isHidden,
  // so the comparison is negated, but the sheet takes isVisible and compares directly.
  const [shown, setShown] = useState<Shown>(null);
  // The nested sheet has its own flag because it opens while shown is still "sheet". Putting it
  // into shown would close the sheet that contains it.
  const [isNested, setNested] = useState(false);
  // Reports are kept in the order they came, repeats included, and the output element joins them
  // with commas.
  const [reports, setReports] = useState<string[]>([]);
  // The updater form adds to the latest list, not to the one seen when the callback was made. The
  // confirmation's last report comes three seconds after its first, and with a plain reports value
  // it would wipe out whatever had been added in between.
  const report = (text: string) => setReports((earlier) => [...earlier, text]);
  // Shared by the dialogs that shown controls. It can be handed over as onClose directly because
  // the first argument is the reason as a string.
  const close = (reason: string) => {
    report(reason);
    setShown(null);
  };

  // One element serves as the content of several dialogs. That works because a React element is
  // only a description, and each place that uses it gets its own DOM nodes.
  const text = <p>The recording goes on until everybody has left the room.</p>;
  return (
    <ConfirmDialogProvider>
      <Specimen of="Dialog, and what it reported">
        <IconButton id="kit-dialog" text="Dialog" onClick={() => setShown('dialog')} />
        <IconButton id="kit-untitled" text="Without a title" onClick={() => setShown('untitled')} />
        <IconButton id="kit-corner-dialog" text="At the corner" onClick={() => setShown('corner')} />
        <IconButton id="kit-growing" text="Keeps its place" onClick={() => setShown('growing')} />
        <IconButton id="kit-page" text="Page" onClick={() => setShown('page')} />
        <IconButton id="kit-page-header" text="Page with a header" onClick={() => setShown('pageWithHeader')} />
        <output id="kit-reports">{reports.join(', ')}</output>
      </Specimen>
      <Confirmations report={report} />
      <Specimen of="Sheet from the bottom">
        <IconButton id="kit-sheet" text="Sheet" onClick={() => setShown('sheet')} />
      </Specimen>
      <HostPlacements />

      <Dialog isHidden={shown !== 'dialog'} title="Record the meeting" onClose={close}>
        {text}
        <DropDownButton
          id="kit-dialog-menu"
          text="Quality"
          menu={
            <Popup alignment="left-bottom">
              <Menu>
                <MenuItem id="kit-dialog-row">High</MenuItem>
                <MenuItem>Low</MenuItem>
              </Menu>
            </Popup>
          }
        />
      </Dialog>
      <Dialog isHidden={shown !== 'untitled'} onClose={close}>
        {text}
      </Dialog>
      <Dialog isHidden={shown !== 'corner'} title="Recording" isRightBottomAlign noBackCover onClose={close}>
        {text}
      </Dialog>
      <Dialog isHidden={shown !== 'growing'} title="Recording" fixedPosition onClose={close}>
        <details>
          <summary>More</summary>
          <div style={{ height: '100vh' }}>{text}</div>
        </details>
      </Dialog>
      <Dialog isHidden={shown !== 'page'} isCompact title="Record" onClose={close}>
        {text}
      </Dialog>
      <Dialog isHidden={shown !== 'pageWithHeader'} isCompact withNewHeader title="Record" onClose={close}>
        {text}
      </Dialog>
      <DialogFromBottom isVisible={shown === 'sheet'} title="Settings" showSwipeIndicator onClose={close}>
        {text}
        <IconButton id="kit-nested-sheet" text="Language" onClick={() => setNested(true)} fullWidth />
        <DialogFromBottom
          isVisible={isNested}
          title="Language"
          onClose={(reason) => {
            // The prefix tells the inner sheet's reasons from the outer one's in the common list.
            // Only the inner flag is cleared, so the outer sheet stays open.
            report(`nested: ${reason}`);
            setNested(false);
          }}
        >
          <Menu isCompact>
            <MenuItem checkMark isSelected>
              English
            </MenuItem>
            <MenuItem>Русский</MenuItem>
          </Menu>
        </DialogFromBottom>
      </DialogFromBottom>
    </ConfirmDialogProvider>
  );
};

/**
 * A component of its own because Dialogs renders the ConfirmDialogProvider itself: a hook called
 * in Dialogs would run above that provider, while here it runs beneath it.
 */
const Confirmations = ({ report }: { report(text: string): void }) => {
  const { getConfirmation } = useConfirmation();
  // Each call asks for a separate confirmation, and its callbacks keep the name they were asked
  // with, so the reports show which of the two was answered.
  const ask = (name: string) =>
    getConfirmation({
      type: 'warn',
      title: `Delete the ${name}?`,
      body: 'It will be gone for everybody.',
      acceptText: 'Delete',
      // Reports twice, at once and again after the wait. The promise it returns stays pending for
      // those 3000 ms, which stands for a slow deletion.
      onAccept: async () => {
        report(`${name} accepted`);
        await new Promise((resolve) => setTimeout(resolve, 3000));
        report(`${name} deleted`);
      },
      // Declining and dismissing are reported in different words, so the list shows which callback
      // ran.
      onDecline: () => report(`${name} declined`),
      onClose: () => report(`${name} dismissed`),
    });
  return (
    <Specimen of="Confirmation">
      <IconButton
        id="kit-two-confirmations"
        text="Two in a row"
        onClick={() => {
          // Both requests are made within one click, the second without waiting for an answer to
          // the first. This is how the specimen shows what happens to a confirmation asked for
          // while another is pending.
          ask('first record');
          ask('second record');
        }}
      />
      <IconButton
        id="kit-notice"
        text="Notice"
        onClick={() =>
          getConfirmation({ title: 'Saved', body: 'Keep the key.', withoutDecline: true, onAccept: () => report('ok') })
        }
      />
    </Specimen>
  );
};

/**
 * These popups are rendered directly, not through a button's menu prop, so they get no anchor from
 * a button. The last one names a host id that no element here carries, to show the case of a
 * missing host.
 */
const HostPlacements = () => {
  // Serves both as the placement and as the open flag: null removes the popup from the tree.
  // Picking another place while it is open changes the alignment of the same mounted popup.
  const [alignment, setAlignment] = useState<PopupAlignment | null>(null);
  // The type annotation makes the compiler reject a misspelled placement, and also lets each entry
  // go to setAlignment without a cast.
  const places: PopupAlignment[] = ['top', 'bottom', 'left-bottom', 'center'];
  return (
    <Specimen of="Popup without an anchor">
      {places.map((place) => (
        <IconButton key={place} size="small" text={place} onClick={() => setAlignment(place)} />
      ))}
      {alignment && (
        <Popup isVisible alignment={alignment} onClose={() => setAlignment(null)}>
          <Menu>
            <MenuItem>{alignment}</MenuItem>
          </Menu>
        </Popup>
      )}
      <Popup isVisible hostElementId="there-is-no-such-element" id="kit-nowhere" />
    </Specimen>
  );
};

export default Dialogs;
