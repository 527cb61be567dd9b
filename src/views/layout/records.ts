/** A view in its place. */
export interface ViewUserSetting {
  /** Of the placement, unique within its layout: the `ViewName` of the view's requests. */
  Name: string;
  /** The view's key in the catalogue. */
  ViewName?: string | null;
  DisplayName?: string | null;
  /** One of `e_ViewType`. */
  ViewType: number;
  /** Its panel, 0 to 12. */
  TodayRow?: number | null;
  /** JSON. */
  GridSettings?: string | null;
}

interface SubDashboard {
  Name: string;
  Caption?: string | null;
}

/** The answer of `Views/Layout`. */
export interface ViewLayout {
  Caption?: string | null;
  UserSettings?: ViewUserSetting[] | null;
  Childs?: SubDashboard[] | null;
}

/** One row of `Views/List`. */
export interface ViewListItem {
  Key: string;
  Category?: string | null;
  DisplayName?: string | null;
  Description?: string | null;
}

/** The project, address, contact or lead that a screen is about. */
export interface LayoutContext {
  idp?: number | string | undefined;
  ida?: number | string | undefined;
  idc?: number | string | undefined;
  idl?: number | string | undefined;
  /** The rows' menus offer the desktop program beside this client. */
  inclCnxExtCalls?: boolean;
}

/** Names a layout. `SubDash` is null for the main one, and missing where the server has no others. */
export interface LayoutAddress {
  Layout: string;
  SubDash?: string | null;
}

/** What goes with every request of a placed view. */
export type ViewParameters = LayoutContext & LayoutAddress & { ViewName: string; GridName?: string };

export interface AddViewRequest extends LayoutAddress {
  /** The `Key` of the catalogue. */
  ViewName: string;
  PlaceHolder: number;
  /** Counts through all views of the layout; -1 is in front of them. */
  InsertAfterIndex: number;
}

export type ExecuteFilterRequest = ViewParameters & {
  MenuItemName: string;
  Parameter: string | boolean | null;
};
