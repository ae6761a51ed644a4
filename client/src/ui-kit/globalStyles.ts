import { type Palette, paletteKeys } from './palettes.ts';

// A thin line in the middle of an otherwise clear strip, so that scrollbars stay easy to grab and light to look at.
const line = (direction: string, grey: string) =>
  `linear-gradient(to ${direction}, transparent 4px, ${grey} 4px 7px, transparent 7px)`;
const track = 'rgb(188, 191, 196)';
const thumb = 'rgb(129, 131, 133)';

// The rules for elements weigh nothing (`:where`) and lie in the kit's layer: any class wins over them.
const elementStyles = `
#root { background: var(--zk-bg); color: var(--zk-primary); }
@layer kit {
  :where(a) { color: var(--zk-accent04); }
  :where(button:enabled, [role='button']:not([aria-disabled='true']), label[for], summary, select:enabled) {
    cursor: pointer;
  }
}
::-webkit-scrollbar { width: 11px; height: 11px; }
::-webkit-scrollbar-track:vertical { background: ${line('right', track)}; }
::-webkit-scrollbar-track:horizontal { background: ${line('bottom', track)}; }
::-webkit-scrollbar-thumb:vertical { background: ${line('right', thumb)}; }
::-webkit-scrollbar-thumb:horizontal { background: ${line('bottom', thumb)}; }
::-webkit-scrollbar-corner { background: transparent; }
`;

/** The stylesheet of a theme. Everything on the page refers to the root's properties, so they are all that a switch changes. */
export function createGlobalStyles(palette: Palette): string {
  const properties = paletteKeys.map((key) => `  --zk-${key}: ${palette[key]};`);
  return `:root {\n${properties.join('\n')}\n}${elementStyles}`;
}
