import { action, observable } from 'mobx';

const visibleMs = 3000;
const maxVisible = 3;

export interface ChatSnackbar {
  id: number;
  text: string;
}

/** Short notices over the chat. The shell shows them. */
class ChatSnackbars {
  /** Oldest first. More than fit wait for their turn. */
  readonly visible = observable.array<ChatSnackbar>([], { deep: false });
  private readonly waiting: ChatSnackbar[] = [];
  private lastId = 0;

  show(text: string) {
    // Some failures have no words.
    if (!text) return;
    this.lastId += 1;
    this.waiting.push({ id: this.lastId, text });
    this.fill();
  }

  @action private fill() {
    while (this.visible.length < maxVisible && this.waiting.length) {
      const snackbar = this.waiting.shift()!;
      this.visible.push(snackbar);
      setTimeout(() => this.hide(snackbar), visibleMs);
    }
  }

  @action private hide(snackbar: ChatSnackbar) {
    this.visible.remove(snackbar);
    this.fill();
  }
}

export const chatSnackbars = new ChatSnackbars();
