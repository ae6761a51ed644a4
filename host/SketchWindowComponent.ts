/** The transparent window for drawing over the screen. Drawing can't be started yet, so it is never open. */
export class SketchWindowComponent {
  readonly isOpen: boolean = false;

  close() {}
}
