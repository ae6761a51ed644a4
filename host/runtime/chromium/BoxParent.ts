import { EventEmitter } from 'node:events';
import type * as runtime from '../runtime.ts';

/** A message box is a window of its own here and needs no other; what stays is that it ends with its parent. */
export class BoxParent extends EventEmitter<{ closed: [] }> implements runtime.BoxParent {
  isClosed = false;

  destroy() {
    if (this.isClosed) return;
    this.isClosed = true;
    this.emit('closed');
  }
}
