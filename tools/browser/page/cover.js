// The picture that a child sees until the app shows its own, with a bar that moves as files arrive.
const cover = document.getElementById('cover'), bar = document.querySelector('.bar i');
let isLoading = true;

// `progress` tells how much has arrived, from 0 to 1. The last part of the bar is for the program to start.
export const showProgress = progress => {
  if (!isLoading) return;
  bar.style.transform = `translateX(${-97 + 87 * progress()}%)`;
  setTimeout(showProgress, 200, progress);
};

export const isShown = () => !cover.classList.contains('gone');

// The app begins with some steps in which a finger finds nothing to press. The cover stays until it does. When that
// takes long, such as for content that still has to come, the app itself says so.
export const showApp = (listens, done) => {
  const longest = performance.now() + 5000;
  isLoading = false;
  bar.style.transform = 'none';
  const look = now => {
    if (!listens() && now < longest) return requestAnimationFrame(look);
    cover.classList.add('gone');
    done();
  };
  requestAnimationFrame(look);
};

// Until the page is loaded anew.
export const coverApp = () => {
  bar.style.transform = '';
  cover.classList.remove('gone');
};

export const {say} = self;  // in place of the app: see check.js
