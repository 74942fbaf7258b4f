// The picture that a child sees until the app shows its own, with a bar that moves as files arrive.
const cover = document.getElementById('cover'), bar = document.querySelector('.bar i');
const arrived = {};  // of each file, the bytes and how many there will be

const showBar = () => {
  const counts = Object.values(arrived), sum = at => counts.reduce((all, count) => all + count[at], 0);
  // The last part is for the program to start.
  bar.style.transform = `translateX(${-97 + 87 * Math.min(1, sum(0) / Math.max(1, sum(1)))}%)`;
};

// Called by the content's script: "Downloading data... (1000/20000)"
export const showProgress = text => {
  const found = /\((\d+)\/(\d+)\)/.exec(text);
  if (found) arrived.content = [+found[1], +found[2]];
  showBar();
};

const count = async (name, reply) => {
  const reader = reply.body.getReader();
  for (let part = await reader.read(); !part.done; part = await reader.read()) {
    arrived[name][0] += part.value.length;
    showBar();
  }
};

// It is compiled while it arrives, where the host says what it is.
export const fetchProgram = async address => {
  const reply = await fetch(address);
  if (!reply.ok) throw new Error(`${address}: ${reply.status}`);
  arrived.program = [0, +bar.dataset.program];
  if (!navigator.serviceWorker?.controller) count('program', reply.clone());
  else arrived.program[0] = arrived.program[1];  // it is on this device
  const isNamed = reply.headers.get('Content-Type') === 'application/wasm';
  return isNamed ? WebAssembly.compileStreaming(reply) : WebAssembly.compile(await reply.arrayBuffer());
};

export const isShown = () => !cover.classList.contains('gone');

// The app's first frames load what they show, and take long. The cover stays until some were quick.
export const showApp = done => {
  const began = performance.now();
  let last = began, quick = 0;
  bar.style.transform = 'none';
  const look = now => {
    quick = now - last < 60 ? quick + 1 : 0;
    last = now;
    if (quick < 6 && now - began < 5000) return requestAnimationFrame(look);
    cover.classList.add('gone');
    done();
  };
  requestAnimationFrame(look);
};

// In place of the app. With a button, it can be tried again.
export const say = (text, caption) => {
  document.getElementById('message').textContent = text;
  cover.className = 'says';
  if (!caption || cover.querySelector('button')) return;
  const button = document.createElement('button');
  button.textContent = caption;
  button.onclick = () => location.reload();
  cover.append(button);
};
