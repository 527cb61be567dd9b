// The catalogue's tree as one would write it by hand for this page alone.
import { get } from './get.js';

const rowHeight = 36;
const [input, tree, box] = ['input', '#tree', '#rows'].map((selector) => document.querySelector(selector));
let rows = [];

function flatten(entries) {
  let last = [];
  return entries.flatMap(({ CategoryParent, Category, Caption }) => {
    const path = [CategoryParent, ...Category.split('\\')];
    const shared = path.findIndex((level, depth) => level !== last[depth]);
    last = path;
    const own = shared < 0 ? [] : path.map((level, depth) => [level, depth, 'liCategory']).slice(shared);
    return Caption ? [...own, [Caption, path.length, 'aTreeViewItem']] : own;
  });
}

function drawRow([textContent, depth, className], index) {
  const row = document.createElement('div');
  row.dataset.row = index;
  row.style.cssText = `top: ${index * rowHeight}px; left: ${depth * 16}px`;
  row.append(Object.assign(document.createElement('span'), { textContent, className }));
  return row;
}

function drawRowsInView() {
  const first = Math.floor(tree.scrollTop / rowHeight);
  box.replaceChildren(...rows.slice(first, first + 24).map((row, offset) => drawRow(row, first + offset)));
}

async function search() {
  rows = flatten(await get(`items/list?searchtext=${input.value}&style=Tree&type=view`));
  box.style.height = `${rows.length * rowHeight}px`;
  drawRowsInView();
}

tree.addEventListener('scroll', drawRowsInView);
input.addEventListener('keydown', ({ key }) => key === 'Enter' && search());
await search();
