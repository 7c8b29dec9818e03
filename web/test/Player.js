// Plays in Chromium, on a device of a given size and density, with real touches on the page.
const fs = require("fs");
const path = require("path");
const puppeteer = require("puppeteer-core");

const sleep = seconds => new Promise(done => setTimeout(done, 1000 * seconds));
const patience = 120;  // seconds: other programs may keep the machine busy

// The lines of a script as in tests/scripts/.
function lines(script, name, folder) {
  return script.split("\n").flatMap((text, i) => {
    const line = text.replace(/(^| )#.*/, "").trim();
    const [verb, node, ...rest] = line.split(" ");
    if (verb === "include") return read(path.join(folder, node));
    return line ? [{place: `${name}:${i + 1}: ${line}`, verb, node, text: rest.join(" ")}] : [];
  });
}

const read = file => lines(fs.readFileSync(file, "utf8"), path.basename(file), path.dirname(file));

class Player {
  // A new device, with a browser of its own. `network` answers its requests and `prepare` runs before
  // the page's scripts, if given.
  static async start(address, device) {
    const player = await Player.open(address, device);
    await player.begun();
    return player;
  }

  // The same for a page that may never begin.
  static async open(address, {width, height, density, network, prepare}) {
    const player = new Player();
    player.browser = await puppeteer.launch({
      executablePath: process.env.CHROMIUM || "/usr/bin/chromium",
      protocolTimeout: 1000 * patience,
      acceptInsecureCerts: true,
      args: [
        ...(process.getuid() === 0 ? ["--no-sandbox"] : []),
        "--disable-quic", "--disable-background-networking", "--disable-component-update", "--disable-sync",
        "--use-angle=swiftshader", "--enable-unsafe-swiftshader",
      ],
      defaultViewport: {width, height, deviceScaleFactor: density, isMobile: true, hasTouch: true, isLandscape: width > height},
    });
    [player.page] = await player.browser.pages();
    player.device = await player.page.createCDPSession();
    player.size = {width, height};
    player.errors = [];
    player.page.on("pageerror", error => player.errors.push(error.message));
    if (network) {
      await player.page.setRequestInterception(true);
      player.page.on("request", network);
    }
    if (prepare) await player.page.evaluateOnNewDocument(prepare);
    await player.page.goto(address, {timeout: 1000 * patience});
    return player;
  }

  // Another page of the same browser, to the front.
  async another(address) {
    const other = Object.assign(new Player(), this, {page: await this.browser.newPage()});
    other.device = await other.page.createCDPSession();
    await other.page.setViewport(this.page.viewport());
    await other.page.goto(address, {timeout: 1000 * patience});
    await other.begun();
    return other;
  }

  checkErrors() {
    if (this.errors.length) throw new Error(`The page reports: ${this.errors.join("; ")}`);
  }

  begun() {
    return this.page.waitForFunction(() => !document.getElementById("notice").textContent,
                                     {timeout: 1000 * patience});
  }

  // What the page says in place of the game.
  notice(words) {
    return this.page.waitForFunction(words => document.getElementById("notice").textContent.includes(words),
                                     {timeout: 1000 * patience}, words);
  }

  // A node's middle and text, once the screen has come to rest; undefined if it doesn't show it.
  async look(node) {
    const look = () => this.page.evaluate(node => Module.ccall("look", "string", ["string"], [node]), node);
    const end = Date.now() + 1000 * patience;
    let seen;
    while ((seen = await look()) === "moving") {
      if (Date.now() > end) throw new Error("the screen doesn't come to rest");
      await this.wait(0.1);
    }
    const [, x, y, text] = seen.match(/^(\S+) (\S+) ([^]*)/) || [];
    if (!x) return undefined;
    const {width, height} = this.size;
    if (width < height) return {x: (1 - y) * width, y: x * height, text};  // held upright
    return {x: x * width, y: y * height, text};
  }

  async until(node, suits = seen => seen) {
    const end = Date.now() + 1000 * patience;
    let seen;
    while (!suits(seen = await this.look(node))) {
      if (Date.now() > end) throw new Error(seen ? `it reads ${seen.text}` : "the screen doesn't show it");
      await sleep(0.1);
    }
    return seen;
  }

  // For a moment after a tap or a change, the game takes another tap for a slip of the finger.
  async rest() { await this.wait(0.4); }

  async touch({x, y}) {
    await Promise.all([
      this.device.send("Input.dispatchTouchEvent", {type: "touchStart", touchPoints: [{x, y}]}),
      this.device.send("Input.dispatchTouchEvent", {type: "touchEnd", touchPoints: []}),
    ]);
  }

  async press(node) {
    await this.until(node);
    await this.rest();
    await this.touch(await this.until(node));
  }
  expect(node, text) { return this.until(node, seen => seen && seen.text.includes(text)); }
  async absent(node) { await this.until(node, seen => !seen); }
  async tap() {
    await this.rest();
    await this.touch({x: this.size.width / 2, y: this.size.height / 2});
  }

  back() {
    return this.page.evaluate(() => new Promise(done => {
      addEventListener("popstate", () => done(), {once: true});
      history.back();
    }));
  }

  // Of the game's time, which a test needn't watch: it sees a picture every three seconds.
  wait(seconds) {
    return this.page.evaluate(async seconds => {
      for (let left = Number(seconds); left > 0;) {
        const step = Math.min(left, 3), rest = Module.ccall("pass", "number", ["number"], [step]);
        left += rest - step;
        await new Promise(rest > 0 ? done => setTimeout(done, 10) : requestAnimationFrame);
      }
    }, seconds);
  }

  screenshot(file) { return this.page.screenshot({path: file}); }

  async drag(from, to) {
    const start = await this.until(from), end = await this.until(to);
    await this.page.touchscreen.touchStart(start.x, start.y);
    for (let i = 1; i <= 12; ++i) {
      await this.page.touchscreen.touchMove(start.x + (end.x - start.x) * i / 12, start.y + (end.y - start.y) * i / 12);
    }
    await this.page.touchscreen.touchEnd();
  }

  async type(node, text) {
    await this.press(node);
    await this.page.waitForSelector("#typing");
    await this.page.$eval("#typing", input => input.select());
    await this.page.keyboard.type(text);
    await this.page.$eval("#typing", input => input.blur());
  }

  sleep() { return this.device.send("Page.setWebLifecycleState", {state: "frozen"}); }

  async wakeUp() {
    await this.device.send("Page.setWebLifecycleState", {state: "active"});
    await this.page.emulateFocusedPage(true);  // else it stays hidden
  }

  async restart() {
    this.page.once("dialog", question => question.accept());  // whether to leave
    await this.page.reload({timeout: 1000 * patience});
    await this.begun();
  }

  playFile(file) { return this.follow(read(file)); }
  play(script) { return this.follow(lines(script, "script")); }

  async follow(script) {
    for (const line of script) {
      if (process.env.VERBOSE) console.log(line.place);
      try {
        await this.look("");
        await this[line.verb](line.node, line.text);
      } catch (error) {
        const picture = `${process.env.PICTURES || "."}/failed-${process.pid}-${Date.now()}.png`;
        await this.screenshot(picture).catch(() => {});
        throw new Error(`${line.place}: ${error.message} (${picture})`);
      }
    }
  }
}

module.exports = {Player, sleep};
