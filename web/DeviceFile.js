// What the device remembers stays in the browser, where other pages of the game may change it too.
const device = {
  open() {
    return new Promise((done, fail) => {
      const opening = indexedDB.open("/profile", 21);
      opening.onupgradeneeded = () => opening.result.createObjectStore("FILE_DATA").createIndex("timestamp", "timestamp");
      opening.onsuccess = () => done(opening.result);
      opening.onerror = () => fail(opening.error);
    });
  },

  // Lets `act` use the files while no other page can, and ends once the browser has kept what it did.
  async use(act, durability = "default") {
    const storage = await this.open();
    try {
      await new Promise((done, fail) => {
        const use = storage.transaction("FILE_DATA", "readwrite", {durability});
        use.oncomplete = done;
        use.onabort = () => fail(use.error);
        act(use.objectStore("FILE_DATA"));
      });
    } finally {
      storage.close();
    }
  },

  // Gives the game its files as they are now.
  load() {
    FS.mkdir("/profile");
    return this.use(files => {
      files.openCursor().onsuccess = ({target: {result: file}}) => {
        if (!file) return;
        if (file.value.contents) FS.writeFile(file.key, file.value.contents);
        file.continue();
      };
    });
  },

  // An account is to stay also when a phone gets short of space. Firefox asks the player about that:
  // once is enough. Other browsers decide by themselves, and most agree only on a later visit.
  stay(isNew) {
    this.stay = () => {};
    if (isNew || !navigator.userAgent.includes("Firefox")) navigator.storage?.persist?.().catch(() => {});
  },

  change(number, path, atOnce) {
    return this.use(files => {
      files.get(path).onsuccess = ({target: {result: file}}) => {
        const before = new TextDecoder().decode(file?.contents);
        const text = ccall("changed", "string", ["number", "string"], [number, before]);
        if (text.includes('"token"')) this.stay(!before.includes('"token"'));
        files.put({timestamp: new Date(), mode: 0o100600, contents: new TextEncoder().encode(text)}, path);
      };
    }, atOnce ? "strict" : "default").then(() => _kept(number, true), () => _kept(number, false));
  },
};
