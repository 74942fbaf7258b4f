// A web page that the program wants to open, when the browser opens it only at a click: see tabs.js. A tap beside the
// card ends it, too, so it doesn't stand in a child's way: but not one that was still meant for the app.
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
