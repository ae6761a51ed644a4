/** What opens under the toolbar of the sharing panel. */
export type SubPanel = 'annotations' | 'grid' | 'reactions' | 'users';

/** The open ones after a click. The list of the people needs all the room for itself. */
export function toggleSubPanel(opened: readonly string[], panel: SubPanel): readonly string[] {
  if (panel === 'users') return opened.includes('users') ? [] : ['users'];
  const others = opened.filter((other) => other !== panel && other !== 'users');
  return opened.includes(panel) ? others : [...others, panel];
}
