/** Somebody who clocks in at the terminal, from `TimeCard/UserList`. */
export interface TimeCardUserListEntry {
  Loginname: string | null;
  Name: string | null;
  IdShortCutImage: number | null;
  /** 1 or more: the password has digits only, for the keypad. */
  AllowT9: number;
}
