// Reads from the page's address how to start the app: with a link, or with arguments for the program.
//
//   maths/#classcode                              a link that other systems use to open the app
//   maths/#studentssologin?username=…&api_token=…
//   maths/?try=4                                  five questions of year 4, or of a middle year without a number
//   maths/?preview=1070                           a concept's lesson; without a number, the page around it chooses
//   maths/?--dev&--scene&HungryDonkey             any arguments, but only on a developer's own machine
//
// A link may contain a token, so we remove it from the address straight away. By then, it's in the browser's history,
// and no page can delete it there: see docs/embedding.md.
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
