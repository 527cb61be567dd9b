/*
 * Answers the requests that come before anyone is signed in. One route lists the accounts marked
 * for the time terminal; another builds a small HTML page that plays the company's own sign-in,
 * with a link for each account that may use it. A link carries a code from `sessions` back to the
 * web app, or to the closing page when a phone app asked.
 */
import type { TimeCardUserListEntry } from '../../src/login/records';
import type { Feature } from '../feature';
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
            // An image id of 0 becomes null. The number pad is offered for passwords made of
            // digits alone: "4711" gives 1, while "47a1" and an empty password give 0.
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
        const isPhone = /^(IPhone|Android|WindowsMobile)App$/.test(query.get('zvwebapiclient') ?? '');
        // The phone addresses are relative, so from `saml/login` they lead to `saml/done` below.
        // The browser goes to a route of the web app, with the code as its last part.
        const [success, failure] = isPhone ? ['done?code=', 'done?error='] : ['/#/login/', '/#/login?error='];
        const people = data.accounts.filter(({ user }) => user.IszvUser && user.AllowProjectView);
        // Codes are issued while the page is built, one for each person listed, not when a link is
        // tapped.
        const links = [
          ...people.map(({ user }) => [user.UserDisplayName, success + sessions.issue(user.UserName)]),
          ['Cancel', failure + encodeURIComponent('Your company has not let you in.')],
        ];
        return page(links.map(([text, href]) => `<p><a href="${href}">${text}</a></p>`).join(''));
      },
      'anybody',
      '6.7',
    );
    // The phone app closes its window as soon as it sees this address.
    get('saml/done', () => page('<p>You can close this window.</p>'), 'anybody', '6.7');
  };

const page = (content: string): Response =>
  new Response(
    `<!doctype html><title>Company sign-in</title><link rel="icon" href="/icon.png">
    <meta name="viewport" content="width=device-width">
    <body style="font: 1.2rem sans-serif; margin: 10vh auto; width: 18rem"><h1>Company sign-in</h1>${content}`,
    { headers: { 'Content-Type': 'text/html; charset=utf-8' } },
  );
