import { Opening } from '../common/opening.svelte';
import { byVersion } from '../core/versions';
import type { MenuItem } from '../ui';

export const e_MenuType = { Button: 0, Popup: 1, StateButton: 2, Textbox: 3 } as const;

/** An entry of one of the server's menus, or its root. Whatever `Enabled` and `Visible` say, it shows and works. */
export interface GenericMenuNode {
  Name?: string | null;
  Text?: string | null;
  eType?: number;
  Value?: string | number | boolean | null;
  IsFirstInGroup?: boolean;
  Enabled?: boolean;
  Visible?: boolean;
  Childs?: Record<string, GenericMenuNode | null> | null;
}

/**
 * A button reports its value as text, a check item its new state, a text box its text. If that promises false, the
 * command has failed and counts as not given.
 */
type Report = (name: string, value: string | boolean | null) => unknown;

const rules = byVersion({
  '6.0': { hasSubMenus: false, buttonsReportValue: false, buttonsClose: false },
  '6.7': { hasSubMenus: true, buttonsReportValue: true, buttonsClose: true },
});

function itemOf(node: GenericMenuNode, report: Report): MenuItem | undefined {
  const { Name, Text, eType, Value } = node;
  const [name, caption] = [Name ?? '', Text ?? ''];
  const text = Value == null ? null : String(Value);
  if (eType === e_MenuType.Textbox) {
    return { caption, textBox: { text: text ?? '', onchange: (typed) => report(name, typed) } };
  }
  if (eType === e_MenuType.StateButton) {
    let accepted = Value === true;
    const item: MenuItem = $state({
      caption,
      checked: accepted,
      async onselect(checked) {
        item.checked = checked;
        if ((await report(name, checked)) === false) item.checked = accepted;
        else accepted = checked;
      },
    });
    return item;
  }
  const isButton = eType === e_MenuType.Button || (eType === e_MenuType.Popup && rules.hasSubMenus);
  if (!isButton) return undefined;
  const children = rules.hasSubMenus ? itemsOf(node, report) : [];
  if (children.length > 0) return { caption, children };
  return {
    caption,
    closes: rules.buttonsClose,
    onselect: () => report(name, rules.buttonsReportValue ? text : null),
  };
}

function itemsOf({ Childs }: GenericMenuNode, report: Report): MenuItem[] {
  const items: MenuItem[] = [];
  let startsGroup = false;
  for (const node of Object.values(Childs ?? {})) {
    // An entry of an unknown kind is left out, but not its divider.
    startsGroup ||= node?.IsFirstInGroup === true;
    const item = node && itemOf(node, report);
    if (!item) continue;
    items.push(Object.assign(item, { startsGroup }));
    startsGroup = false;
  }
  return items;
}

/** The point of the page at which the menu for this click opens. A key has no pointer: then it is the element's corner. */
export function placeOf(event: MouseEvent): { x: number; y: number } {
  const isByKey = event.type === 'click' && event.detail === 0;
  if (!isByKey) return { x: event.pageX, y: event.pageY };
  const { left, bottom } = (event.target as Element).getBoundingClientRect();
  return { x: left + scrollX, y: bottom + scrollY };
}

/** One opening of a menu tree, shown by `GenericMenuView`. It sends no request and knows no command. */
export class GenericMenu extends Opening {
  readonly items: readonly MenuItem[];

  constructor(
    root: GenericMenuNode,
    readonly at: HTMLElement | { x: number; y: number },
    report: Report,
  ) {
    super();
    this.items = itemsOf(root, report);
  }
}
