// The pane of one item line as one would write it by hand for this page alone.
import { get } from './get.js';

const job = await get('Jobs/Details/1');
const make = (tag, properties) => Object.assign(document.createElement(tag), properties);

document.querySelector('button').addEventListener('click', async () => {
  const { StockType: item, ...line } = await get('Items/LineItemDetails/1');
  const id = item.IdStockType;
  const [days] = await Promise.all([
    get(`Items/Avail/${id}?startdate=${job.DayTimeOut}&enddate=${job.DayTimeIn}&stock=${job.Stock.IdStock}`),
    get(`ShortCuts/List2Object/${id}?table=stocktype&style=Compact`),
    get(`Items/ReferenceList/${id}`),
  ]);
  const dialog = document.querySelector('dialog');
  for (const name of ['Quantity', 'TimeFactor', 'Price', 'BasePrice']) {
    const input = make('input', { value: line[name] });
    input.dataset.serialize = name;
    dialog.append(name, input);
  }
  for (const pair of [...days.map(Object.values), ...Object.entries(item)]) {
    dialog.append(make('div', { textContent: pair.join(': ') }));
  }
  dialog.showModal();
});
