// A web page that the program wants to open, when the browser opens it only at a click: see tabs.js. A tap beside the
// card ends it, too, so it doesn't stand in a child's way.
export const offerWebPage = address => {
  const around = Object.assign(document.createElement('div'), {className: 'around', innerHTML: `
    <div class="card">
      <h2></h2>
      <p>${texts.pageOpensInTab}</p>
      <nav><button>${texts.labelClose}</button><a target="_blank" rel="noopener">${texts.pageOpen}</a></nav>
    </div>`});
  around.querySelector('h2').textContent = new URL(address).host;
  around.querySelector('a').href = address;
  around.onclick = ({target}) => target.matches('.around, button, a') && around.remove();
  document.body.append(around);
};
