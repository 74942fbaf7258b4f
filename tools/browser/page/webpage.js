// Offers to open a web page for the program if the browser only allows that after a click: see tabs.js. A tap next to
// the card closes it, too, so that it isn't in a child's way. Taps in the first moment don't count, because they were
// meant for the app.
const impatience = 500;  // ms

export const offerWebPage = address => {
  document.querySelector('.around')?.remove();
  const appearedAt = performance.now();
  const around = Object.assign(document.createElement('div'), {className: 'around', innerHTML: `
    <div class="card">
      <h2></h2>
      <p>${texts.pageOpensInTab}</p>
      <nav><button>${texts.labelClose}</button><a target="_blank" rel="noopener">${texts.pageOpen}</a></nav>
    </div>`});
  around.querySelector('h2').textContent = new URL(address).host;
  around.querySelector('a').href = address;
  around.onclick = ({target}) => {
    const isBeside = target === around && performance.now() > appearedAt + impatience;
    if (isBeside || target.matches('button, a')) around.remove();
  };
  document.body.append(around);
};
