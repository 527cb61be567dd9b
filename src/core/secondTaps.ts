/**
 * Many people tap or click twice. What the first has brought, or brought back, then lies under the second, which was not
 * meant for it.
 */
const restTime = 400;
let isFinger = false;
let arrival = -restTime;
let firstClick = 0;

addEventListener('pointerdown', ({ pointerType }) => (isFinger = pointerType === 'touch'), true);
addEventListener('click', ignoreDoubleClick, true);

/** Something else stands there from now on. At first it takes no taps; keys and single clicks work at once. */
export function ignoreSecondTap(): void {
  arrival = performance.now();
  if (isFinger) document.documentElement.animate({ pointerEvents: ['none', 'none'] }, restTime);
}

function ignoreDoubleClick(event: MouseEvent): void {
  if (event.detail < 2) {
    firstClick = event.timeStamp;
    return;
  }
  // Whoever has begun to click since then means what is there now.
  if (firstClick >= arrival || event.timeStamp - arrival > restTime) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}
