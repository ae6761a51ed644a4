import { type Id, toast } from 'react-toastify';

const shown = new Map<string, Id>();

/**
 * Shows a toast in the place of the one that had this name. Toast ids won't do for that: the toast package ignores a new
 * toast while the old one with its id is still leaving the screen.
 */
export function showNamedToast(name: string, show: () => Id) {
  dismissNamedToast(name);
  shown.set(name, show());
}

export function dismissNamedToast(...names: string[]) {
  for (const name of names) {
    const id = shown.get(name);
    if (id !== undefined) toast.dismiss(id);
    shown.delete(name);
  }
}
