// A grid of 10,000 rows as one would write it by hand for this view alone: what the client is measured against.
const rowHeight = 36;
const box = document.querySelector('#rows');

const digits = (count) =>
  new Intl.NumberFormat('en-GB', { minimumFractionDigits: count, maximumFractionDigits: count }).format;

/** Draws the rows that the window shows, now and after each scrolling. */
function drawRowsInView(count, drawRow) {
  const drawn = new Map();

  function draw() {
    const top = -box.getBoundingClientRect().top;
    const first = Math.max(0, Math.floor(top / rowHeight) - 4);
    const last = Math.min(count, Math.ceil((top + innerHeight) / rowHeight) + 4);
    for (const [index, row] of drawn) {
      if (index >= first && index < last) continue;
      row.remove();
      drawn.delete(index);
    }
    for (let index = first; index < last; index++) {
      if (drawn.has(index)) continue;
      const row = drawRow(index);
      drawn.set(index, row);
      box.append(row);
    }
  }

  addEventListener('scroll', draw);
  draw();
}

document.querySelector('button').addEventListener('click', async () => {
  const headers = { Authorization: `Bearer ${localStorage.accessToken}` };
  const answer = await fetch('/api.json/Views/GridData?ViewName=movements', { headers });
  const { Columns, Data, CountIdColumns } = await answer.json();
  const columns = Columns.slice(CountIdColumns);
  const [n0, n1, n2] = [0, 1, 2].map(digits);
  const day = new Intl.DateTimeFormat('en-GB', { dateStyle: 'medium' }).format;
  const formats = {
    text: String,
    n0,
    n1,
    n2,
    percent: (value) => n2(value * 100),
    currency: (value) => `${n2(value)} €`,
    date: (value) => day(new Date(value)),
    checkbox: (value) => (value ? '☑' : '☐'),
  };
  box.style.setProperty('--tracks', columns.map(({ Size }) => `${Size}px`).join(' '));
  box.style.height = `${Data.length * rowHeight}px`;

  function drawRow(index) {
    const row = Object.assign(document.createElement('div'), { className: 'row' });
    row.style.top = `${index * rowHeight}px`;
    columns.forEach(({ Name, Format }, position) => {
      const cell = document.createElement('span');
      cell.dataset.cell = Name;
      cell.textContent = formats[Format](Data[index][position + CountIdColumns]);
      row.append(cell);
    });
    return row;
  }

  drawRowsInView(Data.length, drawRow);
});
