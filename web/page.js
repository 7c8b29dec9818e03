// The game plays on the server that its page came from.
Module.arguments = [location.hostname + ":" + (location.port || 443)];
Module.canvas = document.getElementById("canvas");

Module.instantiateWasm = (imports, begin) => {
  download(Module.locateFile("ferrovant.wasm"),
           answer => WebAssembly.instantiateStreaming(answer, imports))
      .then(({instance}) => begin(instance));
  return {};
};

// One package holds the files that the game reads. On a slow line, players see that it comes.
const files = download(Module.locateFile("files.data"), async answer => {
  const size = Module.files.reduce((sum, [, size]) => sum + size, 0);
  const data = new Uint8Array(size), parts = answer.body.getReader();
  const notice = document.getElementById("notice").firstChild;
  for (let come = 0;;) {
    const {done, value} = await parts.read();
    if (done) return data.buffer;
    data.set(value, come);
    come += value.length;
    download.heard = Date.now();
    notice.data = `正在加载…… ${Math.floor(100 * come / size)}%`;
  }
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

// What the device remembers stays in the browser. Without it a guest would begin anew: a storage that
// doesn't answer is asked again, by a page that is loaded anew.
Module.preRun.push(() => {
  FS.mkdir("/profile");
  FS.mount(IDBFS, {autoPersist: true}, "/profile");
  addRunDependency("profile");
  const notice = document.getElementById("notice");
  const silence = setTimeout(() => {
    const again = document.createElement("a");
    again.href = "";
    again.textContent = "点此重新加载";
    notice.replaceChildren("浏览器的存储没有响应", document.createElement("br"), again);
  }, 12000);
  FS.syncfs(true, () => {
    clearTimeout(silence);
    removeRunDependency("profile");
  });
});

// The rest comes while the player is busy with the first screens.
Module.postRun = () => images.fetchAhead(Module.ahead);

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

// With no step left, a phone's back key leaves the page: the browser asks first. Where a mouse plays
// there are no steps, and a window may simply be closed.
let leaving = false;
addEventListener("beforeunload", event => {
  if (!history.state && !leaving && matchMedia("(pointer: coarse)").matches) event.preventDefault();
});

// Back to where the player came from; a page that was opened by itself shows its title again.
function leave() {
  leaving = true;
  setTimeout(() => history.go(-1 - (history.state ?? 0)));  // once this touch has its step
  setTimeout(() => location.reload(), 1000);
}

document.addEventListener("fullscreenchange", () => {
  // So does the back button of a phone, instead of going back.
  if (!document.fullscreenElement && !document.hidden) _back();
});

// A phone that slept, or changed its network, doesn't notice that the line is gone.
let hidden = 0;
document.addEventListener("visibilitychange", () => {
  if (document.hidden)
    hidden = Date.now();
  else if (Date.now() > hidden + 20000 && calledRun)
    _connectAnew();
});
addEventListener("online", () => calledRun && _connectAnew());
