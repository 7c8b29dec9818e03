// The game plays on the server that its page came from.
Module.arguments = [location.hostname + ":" + (location.port || 443)];
Module.canvas = document.getElementById("canvas");

// What the device remembers stays in the browser.
Module.preRun.push(() => {
  FS.mkdir("/profile");
  FS.mount(IDBFS, {autoPersist: true}, "/profile");
  addRunDependency("profile");
  FS.syncfs(true, () => removeRunDependency("profile"));
});

// The browser fetches and decodes pictures by itself, and hands them on to the graphics.
const images = {
  there: {},
  width(file) {  // 0 if it can't be read, -1 while it is on its way
    const image = this.there[file];
    if (image) return image.width;
    if (image === null) return 0;
    if (!(file in this.there)) this.load(file);
    return -1;
  },
  async load(file) {
    this.there[file] = undefined;
    const answer = await fetch(file.slice(1) + ".webp").catch(() => null);
    if (!answer) return setTimeout(() => this.load(file), 2000);  // no network just now
    const image = answer.blob().then(data => createImageBitmap(data, {premultiplyAlpha: "none"}));
    this.there[file] = await image.catch(() => null);
    _imageArrived();
  },
  draw(file) {  // into the texture that is bound
    GLctx.texSubImage2D(GLctx.TEXTURE_2D, 0, 0, 0, GLctx.RGBA, GLctx.UNSIGNED_BYTE, this.there[file]);
    this.there[file].close();
    delete this.there[file];
  },
};

const typing = document.getElementById("typing");
typing.oninput = () => ccall("typed", null, ["string"], [typing.value]);
typing.onblur = () => _typedAll();
typing.onkeydown = key => {
  if (key.key === "Enter") typing.blur();
};
document.addEventListener("touchend", () => {
  if (calledRun) _frame();
  // A browser goes back only within a page that was touched before: twice in a row leaves it.
  if (!history.state) history.pushState("playing", "");
});
addEventListener("popstate", () => _back());
