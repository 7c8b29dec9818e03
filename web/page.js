// The game plays on the server that its page came from.
Module.arguments = [location.hostname + ":" + (location.port || 443)];
Module.canvas = document.getElementById("canvas");

// On a slow line, players see how much has come of what travels: letters pack less well than tables.
const parts = {program: Module.program, files: Module.files}, come = {};
for (const picture of Module.title) parts[picture[0]] = [picture];

function share() {
  let all = 0, there = 0;
  for (const [part, files] of Object.entries(parts)) {
    let rest = come[part] ?? 0;
    for (const [, size, packed] of files) {
      all += packed;
      there += packed * Math.min(rest, size) / (size || 1);
      rest = Math.max(0, rest - size);
    }
  }
  return there / all;
}

const notice = document.getElementById("notice").firstChild;

function watched(part, answer) {
  come[part] = 0;
  return heard(answer, piece => {
    come[part] += piece.length;
    notice.data = `正在加载…… ${Math.floor(100 * share())}%`;
  });
}

Module.instantiateWasm = (imports, begin) => {
  download(Module.locateFile("ferrovant.wasm"),
           answer => WebAssembly.instantiateStreaming(watched("program", answer), imports))
      .then(({instance}) => begin(instance));
  return {};
};

// One package holds the files that the game reads.
const files = download(Module.locateFile("files.data"),
                       answer => watched("files", answer).arrayBuffer());

// The title's pictures come while the program starts.
files.then(() => {
  for (const [file] of Module.title) images.fetch(file, "high", answer => watched(file, answer).blob());
});

Module.preRun = [async () => {
  addRunDependency("files");
  const data = await files;
  let start = 0;
  for (const [name, size] of Module.files) {
    FS.mkdirTree(PATH.dirname(name));
    FS.writeFile(name, new Uint8Array(data, start, size), {canOwn: true});
    start += size;
  }
  removeRunDependency("files");
}];

// Without what the device remembers a guest would begin anew: a storage that doesn't answer is asked
// again, by a page that is loaded anew. Of one that refuses, the game tells.
Module.preRun.push(() => {
  addRunDependency("profile");
  const silence = setTimeout(() => {
    const again = document.createElement("a");
    again.href = "";
    again.textContent = "点此重新加载";
    document.getElementById("notice").replaceChildren("浏览器的存储没有响应", document.createElement("br"), again);
  }, 12000);
  device.load().catch(() => {}).then(() => {
    clearTimeout(silence);
    removeRunDependency("profile");
  });
});

// A picture that stays away keeps nobody from playing: the server answers, and again later, but nothing
// came in between. Over a line that is dead or slow, the page's notice stays until all are there.
let lacksForGood = false, shown = false;
async function watchTitle() {
  const answer = () => download(location.href, answer => answer.text());
  for (let before; !shown && !lacksForGood; lacksForGood = download.heard === before) {
    await answer();
    before = download.heard;
    await new Promise(done => setTimeout(done, 12000));
    await answer();
  }
}

// The first screen is there.
function showGame() {
  shown = true;
  Module.canvas.style.visibility = "visible";
  setTimeout(() => sounds.wake());  // once the browser has drawn it
}

// The rest comes while the player is busy with the first screens.
Module.postRun = () => {
  watchTitle();
  images.fetchAhead(Module.ahead);
};

// Only a browser that can hold the screen across fills it: elsewhere a finger that moves down would
// end that, or there is nothing to gain.
function fillScreen() {
  const page = document.documentElement;
  if (document.fullscreenElement || !screen.orientation?.lock || !page.requestFullscreen ||
      !matchMedia("(pointer: coarse) and (display-mode: browser)").matches) return;
  page.requestFullscreen({navigationUI: "hide"})
      .then(() => screen.orientation.lock("landscape"))
      .catch(() => {});
}

document.addEventListener("touchend", () => {
  if (calledRun) _frame();
  sounds.wake();
  fillScreen();
  // A browser goes back within a page only to where it was touched: each step needs its touch.
  const steps = history.state ?? 0;
  if (steps < 5) history.pushState(steps + 1, "");
});
document.addEventListener("mouseup", () => sounds.wake());

// When an input disappears under the finger, the browser also sends events of a mouse elsewhere.
let touched = false;
for (const kind of ["touchstart", "touchend", "touchcancel"]) {
  addEventListener(kind, event => { touched = event.touches.length > 0; }, true);
}
for (const kind of ["mouseenter", "mousemove"]) {
  addEventListener(kind, event => touched && event.stopImmediatePropagation(), true);
}

addEventListener("popstate", () => _back());
// A click doesn't give the keyboard to the game.
addEventListener("keydown", event => {
  if (event.key === "Escape" && event.target === document.body && calledRun) _back();
});

// With no step left, a phone's back key leaves the page: the browser asks first. Where a mouse plays
// there are no steps, and a window may simply be closed.
let leaving = false;
addEventListener("beforeunload", event => {
  if (!history.state && !leaving && matchMedia("(pointer: coarse)").matches) event.preventDefault();
});

function loadAnew() {
  leaving = true;
  location.reload();
}

// Back to where the player came from; a page that was opened by itself shows its title again.
function leave() {
  leaving = true;
  setTimeout(() => history.go(-1 - (history.state ?? 0)));  // once this touch has its step
  setTimeout(() => location.reload(), 1000);
}

// Without its graphics the game would stay black: the page begins anew, once somebody looks at it.
Module.canvas.addEventListener("webglcontextlost", () => {
  const again = () => document.hidden || loadAnew();
  document.addEventListener("visibilitychange", again);
  again();
});

// A phone that slept, or changed its network, doesn't notice that the line is gone.
let turned = 0;  // when the page was hidden or shown again
document.addEventListener("visibilitychange", () => {
  const before = turned;
  turned = Date.now();
  if (!document.hidden && turned > before + 20000 && calledRun) _connectAnew();
});
addEventListener("online", () => calledRun && _connectAnew());

// The back button of a phone ends the full screen instead of going back. So does another app, of which
// the page may learn only when it is seen again.
document.addEventListener("fullscreenchange", () => {
  if (!document.fullscreenElement && !document.hidden && Date.now() > turned + 1000) _back();
});
