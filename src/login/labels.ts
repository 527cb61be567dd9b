/*
 * Builds the one table of texts that both login controllers read their refusals from. The
 * sentences that differ between server versions are picked first, then spread into the same object
 * as the fixed captions, and the whole goes through `texts`. The spread happens once, when the
 * module loads. Each text lists its languages by position, German, English, then French where
 * there is one, so their order must not change.
 */
import { texts, type Text } from '../core/language/texts';
import { byVersion } from '../core/versions';

/**
 * The texts that depend on the version. A member added here reaches `labels` through the spread,
 * unless a fixed caption there has the same key, which would win because it comes later.
 */
interface Wording {
  /** Nothing is stored between two visits. */
  privateMode: Text;
  /**
   * Shown by the user's login when `beginSession` yields no user: with the web app off and the
   * time card on, that is somebody whose `IsTimeCardUser` is false.
   */
  notAllowed: Text;
  /**
   * The terminal's counterpart, for a typed login as well as for a token handed over in the
   * address.
   */
  noTimeCardUser: Text;
}

/**
 * '6.0' has to name every text, as later entries give only what changes: '6.2' rewords
 * `notAllowed` and leaves the other two as they were.
 */
const wording = byVersion<Wording>({
  '6.0': {
    privateMode: [
      "Um die volle Funktionalität der Zelvano WebApp zu nutzen, stellen Sie sicher, das Cookies erlaubt sind und der 'Privater Surfmodus' Modus deaktivert ist",
      "In order to experience the full functionality of the Zelvano WebApp, please ensure that cookies are enabled and your browser's privacy mode is deactivated.",
    ],
    notAllowed: [
      'Der angegebener Benutzer besitzt nicht die benötigten Rechte sich anzumelden.',
      'The specified user does not have the rights necessary to logon.',
    ],
    noTimeCardUser: ['Kein TimeCard-User.', 'Not a Time Card User.'],
  },
  '6.2': {
    notAllowed: [
      'Der angegebene Benutzer besitzt nicht die benötigten Rechte sich anzumelden.',
      'The user has not the required Access Rights to Logon.',
    ],
  },
  '6.3': {
    privateMode: [
      "Um die volle Funktionalität der Zelvano WebApp zu nutzen, stellen Sie sicher, das Cookies erlaubt sind und der 'Privater Surfmodus' Modus deaktiviert ist",
      "In order to experience the full functionality of the Zelvano WebApp, please ensure that cookies are enabled and your browser's privacy mode is deactivated",
    ],
    notAllowed: [
      'Der angegebene Benutzer besitzt nicht die benötigten Rechte sich anzumelden.',
      'The specified user does not have the required rights to login.',
    ],
    noTimeCardUser: ['Kein TimeCard-User.', 'No Time Card user!'],
  },
  '6.6': {
    privateMode: [
      "Um die volle Funktionalität der Zelvano WebApp zu nutzen, stellen Sie sicher, das Cookies erlaubt sind und der 'Privater Surfmodus' Modus deaktiviert ist.",
    ],
  },
  '6.7': {
    privateMode: [
      "Um die volle Funktionalität der Zelvano WebApp zu nutzen, stellen Sie sicher, das Cookies erlaubt sind und der 'Private Surfmodus' deaktiviert ist.",
      'To be able to use the full functionality of the Zelvano WebApp, make sure that Cookies are allowed and the ‘Private Browsing Mode’ is deactivated.',
      "Pour profiter pleinement des fonctionnalités d'Zelvano WebApp, assurez-vous que les cookies sont autorisés et que le 'mode de navigation privée' est désactivé.",
    ],
    notAllowed: [
      'Der angegebene Benutzer besitzt nicht die benötigten Rechte sich anzumelden.',
      'The specified user does not have the required rights to login.',
      "L'utilisateur indiqué n'a pas les droits nécessaires pour se connecter.",
    ],
    noTimeCardUser: ['Kein TimeCard-User.', 'No Time Card user!', "Pas d'utilisateur de TimeCard."],
  },
});

/** What the user's login and that of the time-card terminal both say. */
export const labels = texts({
  ...wording,
  LabelUsername: ['Benutzername', 'User Name', "Nom d'utilisateur"],
  LabelPassword: ['Passwort', 'Password', 'Mot de passe'],
  LabelTOTP: ['2-FA Code', '2-FA Code', '2-FA Code'],
  LabelLogin: ['Anmelden', 'Login', 'Connecter'],
  LabelLoginAwaiting: ['Anmeldung...', 'Logon...', 'Inscription...'],
  LabelReconnect: ['Erneut verbinden', 'Reconnect', 'Se reconnecter'],
});
