// What the page's address says about the start of the app: a link, or words for the program.
//
//   maths/#classcode                              a link, as other systems open the app with
//   maths/#studentssologin?username=…&api_token=…
//   maths/?try=4                                  five questions of year 4; without a number, of the middle
//   maths/?preview=1070                           the lesson of a concept; without a number, the page around it chooses
//   maths/?--dev&--scene&HungryDonkey             any words, on a developer's own machine
//
// A link may hold a token, so it leaves the address at once. The browser has noted it among the visited pages by then,
// and no page can take it out: see docs/embedding.md.
const routes = ['classcode', 'switchapp', 'parentssologin', 'studentssologin', 'accountdeletion'];
const flavours = ['try', 'preview'];

export const readAddress = isThisMachine => {
  if (isThisMachine && location.search.startsWith('?--')) return {link: '', words: location.search.slice(1).split('&')};
  const [first, ...parameters] = (location.hash.slice(1) || location.search.slice(1)).split(/[?&]/);
  if (routes.includes(first)) {
    history.replaceState(null, '', location.pathname);
    return {link: `kelvra://${first}?${parameters.join('&')}`, words: []};
  }
  const [flavour, number = ''] = first.split('=');
  const isFlavour = flavours.includes(flavour) && /^\d*$/.test(number);
  return {link: '', words: isFlavour ? ['--' + flavour, number || '-1'] : []};
};
