export interface MenuChoice {
  value: string;
  text: string;
}

/** The one chosen row of a menu. The choice stands in the rows themselves, as `data-selected`. */
export class MenuSelection {
  constructor(private readonly menu: Element) {}

  /** Chooses the row that holds the element; outside any row nothing changes. */
  select(element: Element) {
    const row = element.closest<HTMLElement>('[data-selected]');
    if (!row || !this.menu.contains(row) || row.ariaDisabled) return;
    for (const chosen of this.chosenRows) chosen.dataset.selected = '0';
    row.dataset.selected = '1';
  }

  getSelected(): MenuChoice[] {
    return this.chosenRows.map((row) => ({ value: row.dataset.value ?? row.id, text: row.textContent ?? '' }));
  }

  private get chosenRows() {
    return [...this.menu.querySelectorAll<HTMLElement>('[data-selected="1"]')];
  }
}
