// The picture that a child sees until the app shows its own, with a bar that moves as files arrive.
const cover = document.getElementById('cover');
const bar = document.querySelector('.bar i');
let isLoading = true;

// `progress` returns how much has arrived, from 0 to 1. The last part of the bar is for starting the program.
export const showProgress = progress => {
  if (!isLoading) return;
  bar.style.transform = `translateX(${-97 + 87 * progress()}%)`;
  setTimeout(showProgress, 200, progress);
};

export const isShown = () => !cover.classList.contains('gone');

// Removes the cover once there's something to tap in the app, which isn't the case in its first moments. After five
// seconds, removes the cover anyway: if the app is still waiting, for example for content, it says so itself.
export const showApp = (isInteractive, done) => {
  const latest = performance.now() + 5000;
  isLoading = false;
  bar.style.transform = 'none';
  const checkFrame = now => {
    const mustWait = !isInteractive() && now < latest;
    if (mustWait) return requestAnimationFrame(checkFrame);
    cover.classList.add('gone');
    done();
  };
  requestAnimationFrame(checkFrame);
};

// Covers the app until the page is reloaded.
export const coverApp = () => {
  bar.style.transform = '';
  cover.classList.remove('gone');
};

export const {say} = self;  // shows a message instead of the app: see check.js
