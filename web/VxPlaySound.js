const sounds = {
  on: false,
  device: null,  // browsers let it speak once the player has touched the page
  files: {},     // decoded, by name
  heard: [],     // the oldest first
  music: null,

  switch(on) {
    if (!on === !this.on) return;
    this.on = on;
    if (on) return this.wake();
    this.device?.close();
    this.device = null;
    this.heard = [];
  },

  wake() {
    // Some take half a second to open a device: the first screen comes before it.
    if (!this.on || !Module.canvas.style.visibility) return;
    if (!this.device) {
      try {
        this.device = new AudioContext({latencyHint: "interactive"});
      } catch {
        this.on = false;  // nothing here makes a sound
        return;
      }
      this.startMusic();
    }
    if (document.hidden)
      this.device.suspend();
    else if (this.device.state !== "running")
      this.device.resume().catch(() => {});
  },

  async load(name) {
    const data = await images.fetch(Module.locateFile(name + ".mp3"));
    return this.device?.decodeAudioData(await data.arrayBuffer());
  },

  // An MP3 has silence around its sound: a loop would have a hole.
  start(name, buffer, volume, loop = false) {
    const seconds = Module.seconds[name];
    const loopStart = buffer.duration > seconds + 0.02 ? 1105 / 44100 : 0;
    const source = new AudioBufferSourceNode(this.device, {buffer, loop, loopStart, loopEnd: loopStart + seconds});
    const gain = new GainNode(this.device, {gain: volume});
    source.connect(gain).connect(this.device.destination);
    source.start(0, loopStart);
    return {source, gain, begun: performance.now()};
  },

  voices(name) {
    return this.heard.filter(voice => voice.name === name);
  },

  async play(name) {
    if (this.device?.state !== "running") return;
    const wanted = performance.now();
    const buffer = await (this.files[name] ??= this.load(name).catch(() => delete this.files[name]));
    // What took long to load would come after what it belongs to.
    if (!(buffer instanceof AudioBuffer) || !this.device || performance.now() > wanted + 200) return;
    const same = this.voices(name);
    if (performance.now() < same.at(-1)?.begun + 45) return;
    if (same.length >= 3) same[0].source.stop();
    const voice = {name, ...this.start(name, buffer, 0.55)};
    this.heard.push(voice);
    voice.source.onended = () => { this.heard = this.heard.filter(other => other !== voice); };
  },

  playMusic(name, ends) {
    if (this.music?.name === name) return;
    this.music?.playing?.source.stop();
    this.music = {name, ends};
    this.startMusic();
  },

  async startMusic() {
    const music = this.music, device = this.device;
    if (!music || !device) return;
    await images.lineIsFree();
    const buffer = await this.load(music.name).catch(() => null);
    if (!buffer || music !== this.music || device !== this.device) return;
    music.playing = this.start(music.name, buffer, 0.4, !music.ends);
    if (music.ends) return;
    music.playing.gain.gain.setValueAtTime(0, device.currentTime);
    music.playing.gain.gain.linearRampToValueAtTime(0.4, device.currentTime + 0.3);
  },
};

document.addEventListener("visibilitychange", () => sounds.wake());
