// Safari deletes a page's data after a week without a visit, but not the data of an app on the home screen. The two
// don't share their data, so we tell parents at the first launch, before there's any work to lose.
const share = '<svg viewBox="0 0 24 24" fill="none" stroke="#0072e4" stroke-width="2" stroke-linecap="round" ' +
  'stroke-linejoin="round"><path d="M8 9H5v12h14V9h-3M12 15V3M8 6l4-4 4 4"/></svg>';

// Removes the manifest on iPads and iPhones. Its scope leaves out the other apps, so they would open in a browser
// without this app's data. The name and the icon come from the page's other tags.
if ('standalone' in navigator) document.querySelector('link[rel=manifest]').remove();

export const tellOfHomeScreen = () => {
  const forgets = navigator.vendor === 'Apple Computer, Inc.';
  const isOnHomeScreen = navigator.standalone || matchMedia('(display-mode: standalone)').matches;
  if (!forgets || isOnHomeScreen || parent !== window || localStorage.getItem('told of home screen')) return;
  const steps = 'standalone' in navigator ? texts.pageAddToHomeScreen.replace('%s', share) : texts.pageAddToDock;
  const card = Object.assign(document.createElement('div'), {className: 'card', innerHTML: `
    <h2>${texts.pageForGrownUps}</h2>
    <p>${texts.pageForgets}</p>
    <p>${steps}</p>
    <button>${texts.buttonOK}</button>`});
  card.querySelector('button').onclick = () => {
    localStorage.setItem('told of home screen', 'yes');
    card.remove();
  };
  document.body.append(card);
};
