import { byVersion } from '../core/versions';

export const rules = byVersion({
  '6.0': {
    /** One message leads to the next, and a save to those that it has raised. */
    hasChain: false,
    /** Cancel is an answer to what the user has just done. Before, it only closes the message. */
    cancelAnswers: false,
    searchesObjects: false,
    opensReference: false,
    showsReference: false,
    keepsLines: false,
    okay: 'Ok',
  },
  '6.6': { opensReference: true },
  '6.7': {
    hasChain: true,
    cancelAnswers: true,
    searchesObjects: true,
    showsReference: true,
    keepsLines: true,
    okay: 'OK',
  },
});
