/** The text of a failed request that no screen has taken care of. The shell shows it over the page. */
class PageMessage {
  text = $state('');
  #place = '';

  show(text: string): void {
    this.text = text;
    this.#place = location.hash;
  }

  clear(): void {
    this.text = '';
  }

  /** Called when a screen is entered. A message that came up on the way there stays, since it has not been read yet. */
  leaveBehind(): void {
    if (this.#place !== location.hash) this.clear();
  }
}

export const pageMessage = new PageMessage();
