import './fontScale.css';
import { byVersion } from './versions';

const rules = byVersion({
  '6.0': { followsDevice: false },
  '6.7': { followsDevice: true },
});

const steps: Record<number, string> = {
  0.6: 'ExtraSmall',
  0.8: 'Small',
  1.2: 'ExtraLarge',
  1.4: 'ExtraExtraLarge',
};

/** Lets the page's text follow the text size that the device's settings ask for. */
export function ApplyAccessibilitySettings(scale: number): void {
  if (!rules.followsDevice || !(scale > 0)) return;
  const step = scale <= 0.4 ? 'ExtraExtraSmall' : scale >= 1.6 ? 'ExtraExtraExtraLarge' : steps[scale];
  if (step) document.body.classList.add(step);
}
