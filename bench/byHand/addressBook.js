// The address book as one would write it by hand for this page alone: what the client is measured against.
const rowHeight = 36;
const fields =
  'Company Name2 FirstName Surname Street Zip City Phone Mobile Fax EMail WWWAdress Department Position Comment';
const choices = ['Salutation', 'Country', 'Industry', 'CRMCategory'];

const main = document.querySelector('main');
const box = document.querySelector('#rows');

async function get(path) {
  const headers = { Authorization: `Bearer ${localStorage.accessToken}` };
  return (await fetch(`/api.json/${path}`, { headers })).json();
}

const entries = await get('addresses/list?searchtext=&style=1&showleads=1&IdUserFilter=0');
box.style.height = `${entries.length * rowHeight}px`;

const drawn = new Map();

function drawRow(index) {
  const { Id, IdT, IdAddress, Number, Company, FirstName, LastName, City } = entries[index];
  const row = document.createElement('a');
  row.className = 'row';
  row.href = IdT === 12 ? `#/address/${IdAddress}/${Id}` : `#/${IdT === 103 ? 'lead' : 'address'}/${Id}`;
  row.style.top = `${index * rowHeight}px`;
  for (const text of [Number, Company, FirstName, LastName, City]) {
    row.append(Object.assign(document.createElement('span'), { textContent: text ?? '' }));
  }
  return row;
}

function drawRowsInView() {
  const top = -box.getBoundingClientRect().top;
  const first = Math.max(0, Math.floor(top / rowHeight) - 4);
  const last = Math.min(entries.length, Math.ceil((top + innerHeight) / rowHeight) + 4);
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

addEventListener('scroll', drawRowsInView);
drawRowsInView();

document.querySelector('#add').addEventListener('click', async () => {
  const selections = await get('Leads/GetFormData/');
  const form = document.createElement('form');
  const addField = (name, input) => {
    input.dataset.serialize = name;
    const label = document.createElement('label');
    label.append(name, input);
    form.append(label);
  };
  for (const name of fields.split(' ')) addField(name, document.createElement('input'));
  for (const name of choices) {
    const select = document.createElement('select');
    for (const choice of selections[`${name}Selection`])
      select.add(new Option(choice.Caption, choice[`Id${name}`]));
    addField(name, select);
  }
  main.replaceChildren(form);
});
