import type { Feature } from '../feature';

/** What an operator adds to an installation; the client loads it when `CustomizingEnabled` is set. */
const script = `
window.App.CustomSettings.demonstration = true;

window.customProjectOpenNewJob = (controller) => {
  console.info('Customizing: a job was opened.', controller);
};

window.addRoute({
  name: 'hello',
  path: '/hello/:town',
  title: 'Greeting',
  draw(element, { params }) {
    element.textContent = 'Hello ' + params.town + ', says ' + App.GlobalWebSettings.UserDisplayName;
  },
});
`;

export const customizing: Feature = ({ get }) => {
  get(
    '/Customizing/Customizing.js',
    () => new Response(script, { headers: { 'Content-Type': 'text/javascript; charset=utf-8' } }),
    'anybody',
  );
};
