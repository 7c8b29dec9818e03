// The browser fetches and decodes pictures by itself, and hands them on to the graphics.
const images = {
  there: {},
  files: {},  // as they came, for what is shown again: browsers cache nothing under a certificate
              // that the player had to accept

  fetch(file, priority, read = answer => heard(answer).blob()) {
    return this.files[file] ??= download(file, read, priority, 5);
  },

  // A new screen's textures come over a few frames: after each, those of the last screen make room.
  atOnce: 8 << 20,
  drawn: 0,

  width(file) {  // 0 if it can't be read, -1 while it is on its way
    const image = this.there[file];
    if (image) return this.drawn < this.atOnce ? image.width : -1;
    if (image === null) return 0;
    if (!(file in this.there)) this.load(file);
    return -1;
  },

  coming() { return Object.values(this.there).includes(undefined); },

  asked: 0,  // when the first of those that are coming was needed

  stuck() { return this.coming() && Date.now() > Math.max(this.asked, download.heard) + 3000; },

  async load(file) {
    if (!this.coming()) this.asked = Date.now();
    this.there[file] = undefined;
    const data = await this.fetch(file.slice(1), "high");
    const image = await createImageBitmap(data, {premultiplyAlpha: "none"}).catch(() => null);
    this.there[file] = image;
    _imageArrived();
    // On a slow line its screen may be gone by now.
    setTimeout(() => image && this.there[file] === image && this.drop(file), 5000);
  },

  draw(file) {  // into the texture that is bound
    const image = this.there[file];
    if (!this.drawn) {
      setTimeout(() => {
        this.drawn = 0;
        _imageArrived();
      });
    }
    this.drawn += image.width * image.height * 4;
    GLctx.texSubImage2D(GLctx.TEXTURE_2D, 0, 0, 0, GLctx.RGBA, GLctx.UNSIGNED_BYTE, image);
    this.drop(file);
  },

  drop(file) {
    this.there[file].close();
    delete this.there[file];
  },

  // Once what is to be seen, or what the server was asked, needs the line no more.
  async lineIsFree() {
    do await new Promise(done => setTimeout(done, 100));
    while (document.hidden || this.coming() || _awaiting());
  },

  // Brings the files of later screens while the player looks at this one.
  async fetchAhead(files) {
    if (navigator.connection?.saveData) return;
    let slow = false;
    const next = async more => {
      for (let file; !(more && slow) && (file = files.shift());) {
        await this.lineIsFree();
        const begun = Date.now();
        await this.fetch(file, "low");
        slow ||= Date.now() > begun + 1000;  // such a line carries one thing at a time
      }
    };
    next(false);
    next(true);
    next(true);
  },
};
