const SHOWN = 100

/** The server takes "小 雨" for 小雨, too: who hears that this name is taken has to find it. */
const searched = text => text.normalize('NFKC').replace(/\s/g, '').toLowerCase()

/** Lists people by rows of the page's own, and looks for the name in its field. What it returns takes the people. */
export function listPeople(row) {
  const [input, list] = ['input', 'ul'].map(part => document.querySelector(part))
  let people = []
  const show = () => list.replaceChildren(...people.filter(({ name }) => searched(name).includes(searched(input.value))).slice(0, SHOWN).map(row))
  input.oninput = show
  return (found) => {
    people = found
    show()
  }
}
