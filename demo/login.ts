/*
 * Registers three GET paths that need no sign-in: the list of time card users, a page with a link
 * for each account that may use it, and the page on which a phone's sign-in ends. The sessions
 * come in first, since each link carries a code that `sessions.issue` makes while the page is
 * built.
 */
import type { TimeCardUserListEntry } from '../src/login/records';
import type { Feature } from './api';
import type { Sessions } from './session';

/** Who may clock in at the terminal, and the company's own sign-in, where a tap on a name is enough. */
export const login =
  (sessions: Sessions): Feature =>
  ({ get, data }) => {
    get(
      'TimeCard/UserList',
      () =>
        data.accounts
          .filter(({ user }) => user.IsTimeCardUser)
          .map(({ user, password }): TimeCardUserListEntry => {
            const { UserName, UserDisplayName, IdShortCutUserImage } = user;
            return {
              Loginname: UserName,
              Name: UserDisplayName,
              IdShortCutImage: IdShortCutUserImage || null,
              AllowT9: /^\d+$/.test(password) ? 1 : 0,
            };
          }),
      'anybody',
    );

    get(
      'saml/login',
      ({ query }) => {
        // A client name that ends in `App` means a phone, except `TeamsApp`; without a name the
        // browser's links are used.
        const isPhone =
          /App$/.test(query.get('zvwebapiclient') ?? '') && query.get('zvwebapiclient') !== 'TeamsApp';
        // The phone's links are relative, so from `saml/login` they lead to `saml/done`, where the
        // app reads the code or the error from the address.
        const [withCode, withError] = isPhone
          ? ['done?code=', 'done?error=']
          : ['/#/login/', '/#/login?error='];
        const links = data.accounts
          .filter(({ user }) => user.IszvUser && user.AllowProjectView)
          .map(
            ({ user }) =>
              `<p><a href="${withCode}${sessions.issue(user.UserName)}">${user.UserDisplayName}</a></p>`,
          );
        const error = encodeURIComponent('Your company has not let you in.');
        return page(
          `<h1>Company sign-in</h1>${links.join('')}<p><a href="${withError}${error}">Cancel</a></p>`,
        );
      },
      'anybody',
    );
    // The phone app closes its window as soon as it sees this address.
    get('saml/done', () => page('<p>You can close this window.</p>'), 'anybody');
  };

function page(content: string): Response {
  const head =
    '<!doctype html><title>Company sign-in</title><meta name="viewport" content="width=device-width">';
  return new Response(
    `${head}<body style="font: 1.2rem sans-serif; margin: 10vh auto; width: 18rem">${content}`,
    {
      headers: { 'Content-Type': 'text/html; charset=utf-8' },
    },
  );
}
