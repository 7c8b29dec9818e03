const assert = require("node:assert");
const fs = require("node:fs");
const path = require("node:path");
const {after, before, describe, it} = require("node:test");
const {Line} = require("./Line");
const {Player, sleep} = require("./Player");
const {Server} = require("./Server");

const guide = path.join(__dirname, "../../tests/scripts/guide.txt");
const phone = {width: 800, height: 360, density: 3};
const devices = {phone, tablet: {width: 1024, height: 768, density: 2}};

async function on(device, address, play) {
  const player = await Player.start(address, device);
  try {
    await play(player);
  } finally {
    await player.browser.close();
  }
  player.checkErrors();
}

// Brings a new player to the choice of a name.
const begin = player => player.play(`
  press QuickStartBtn
  press ReminderDialog/confirmBtn
  press skipBtn`);

// Keeps what the page says while it loads, in `told`.
const watchNotice = page => page.evaluate(() => {
  const notice = document.getElementById("notice");
  window.told = [];
  new MutationObserver(() => window.told.push(notice.textContent))
      .observe(notice, {subtree: true, characterData: true});
});

describe("in a browser", {concurrency: 4, timeout: 14 * 60 * 1000}, () => {
  let server;
  before(async () => { server = await Server.start(); });
  after(() => server.close());

  for (const [name, device] of Object.entries(devices)) {
    it(`a ${name} leads a new player through the guide and its fights, and lets go`,
       () => on(device, server.address, async player => {
         await player.playFile(guide);
         await player.play(`
           press homeBtn
           back
           press confirmBtn`);
         await player.page.waitForFunction(() => location.href === "about:blank");
       }));
  }

  for (const [name, device] of Object.entries(devices)) {
    it(`a ${name} that loses its connection plays on`, async () => {
      const line = await Line.to(server.port);
      try {
        await on(device, `https://localhost:${line.port}/`, async player => {
          await begin(player);
          line.cut();
          await player.play(`
            press CreateRole/confirmBtn
            press SelectOneTank/confirmBtn`);
          line.silence();
          await player.play(`
            press AwardGetDialog/closeBtn
            expect DialogueGuide 你晚了四秒`);
        });
      } finally {
        line.close();
      }
    });

    it(`a ${name} takes a game over from another`, () => on(device, server.address, async first => {
      const account = `Commander${name}`;
      await first.play(`
        press loginBtn
        press registerBtn
        type RegisterDialog/inputBg_1 ${account}
        type RegisterDialog/inputBg_2 geheim1
        press finishBtn
        expect accountTxt ${account}
        press EnterBtn
        press skipBtn
        press CreateRole/confirmBtn
        press SelectOneTank/confirmBtn
        press AwardGetDialog/closeBtn`);
      await on(device, server.address, async second => {
        await second.play(`
          press loginBtn
          type inputBg_1 ${account}
          type inputBg_2 geheim1
          press loginBtn
          expect accountTxt ${account}
          press EnterBtn
          expect DialogueGuide 你晚了四秒`);
        await first.play("expect BaseAlert2");
      });
    }));
  }

  it("a phone whose network fails while it loads gets the title, though a picture never comes", () => {
    const page = fs.readFileSync(path.join(__dirname, "../../build-web/pages/index.html"), "utf8");
    const [, game] = /data-game="(.*?)"/.exec(page);
    const asked = {game: 0, wasm: 0, data: 0, webp: 0};
    let never;
    const network = async request => {
      const url = request.url(), kind = url.endsWith(game) ? "game" : url.split(".").at(-1);
      const times = ++asked[kind];
      if (kind === "webp" && url === (never ??= url)) return;
      if (["game", "wasm", "data"].includes(kind) && times <= 2) return request.abort("connectionclosed");
      if (kind === "data") await watchNotice(request.frame().page());
      request.continue();
    };
    return on({...phone, network}, server.address, async player => {
      assert(asked.game > 2 && asked.wasm > 2 && asked.data > 2 && asked.webp > 0, JSON.stringify(asked));
      await player.play(`
        press QuickStartBtn
        expect ReminderDialog`);
      const told = await player.page.evaluate(() => window.told);
      assert(told.some(text => /\d%$/.test(text)), `it shows how much has come: ${told}`);
    });
  });

  it("a phone whose line goes before the title's pictures says that it loads until they are there", () => {
    let dead = false, lost = 0;
    const network = request => {
      dead ||= !lost && request.url().endsWith(".webp");
      if (!dead) return request.continue();
      ++lost;
      request.abort("connectionclosed");
    };
    const look = player => player.page.evaluate(
        () => [document.getElementById("notice").textContent, getComputedStyle(Module.canvas).visibility]);
    return Player.open(server.address, {...phone, network}).then(async player => {
      try {
        await player.page.waitForFunction(() => window.calledRun, {timeout: 120000});
        await sleep(14);
        const [words, canvas] = await look(player);
        assert.match(words, /正在加载/);
        assert.strictEqual(canvas, "hidden");
        dead = false;
        await player.begun();
        assert.strictEqual(await player.page.evaluate(() => images.coming()), false);
      } finally {
        await player.browser.close();
      }
    });
  });

  it("a phone whose pictures stay away says so, lets its player go on, and asks for them anew", () => {
    let dead = false;
    const network = request => dead && request.url().endsWith(".webp") || request.continue();
    const prepare = () => Object.defineProperty(NetworkInformation.prototype, "saveData", {value: true});
    return on({...phone, network, prepare}, server.address, async player => {
      dead = true;
      await begin(player);
      await player.play(`
        expect ServiceLoading/textPic
        press CreateRole/confirmBtn
        expect SelectOneTank`);
      dead = false;
      await player.play("absent ServiceLoading");
      await player.page.waitForFunction(() => !images.coming(), {timeout: 120000});
    });
  });

  it("a phone keeps no pictures that come when their screen has gone", () => {
    let late;
    const network = request => late && request.url().endsWith(".webp") ? late.push(request) : request.continue();
    const prepare = () => Object.defineProperty(NetworkInformation.prototype, "saveData", {value: true});
    return on({...phone, network, prepare}, server.address, async player => {
      late = [];
      await player.play(`
        press loginBtn
        expect ServiceLoading/textPic
        back
        expect QuickStartBtn`);
      assert(late.length > 0);
      for (const request of late.splice(0)) request.continue();
      late = undefined;
      await player.page.waitForFunction(() => !Object.keys(images.there).length, {timeout: 120000});
    });
  });

  it("a phone that slept while the server was renewed plays on", async () => {
    const renewed = await Server.start();
    try {
      await on(phone, renewed.address, async player => {
        await begin(player);
        await player.sleep();
        await renewed.end();
        await renewed.begin();
        await player.wakeUp();
        await player.play(`
          press CreateRole/confirmBtn
          expect SelectOneTank`);
      });
    } finally {
      await renewed.close();
    }
  });

  it("a phone that drops the page's graphics shows the game again", () => on(phone, server.address, async player => {
    await begin(player);
    await player.play(`
      press CreateRole/confirmBtn
      expect SelectOneTank`);
    const again = player.page.waitForNavigation({timeout: 120000});
    await player.page.evaluate(() => { GLctx.getExtension("WEBGL_lose_context").loseContext(); });
    await again;
    await player.begun();
    await player.play(`
      press EnterBtn
      expect SelectOneTank`);
  }));

  it("a phone that comes back from another app goes on where it was", () => on(phone, server.address, async player => {
    await player.play(`
      press QuickStartBtn
      expect ReminderDialog`);
    await player.page.waitForFunction(() => document.fullscreenElement);
    await player.page.evaluate(() => {
      document.dispatchEvent(new Event("visibilitychange"));  // seen again; only then
      return document.exitFullscreen();
    });
    await player.play("expect ReminderDialog");
    await player.tap();  // fills the screen again
    await player.page.waitForFunction(() => document.fullscreenElement);
    await sleep(1.1);
    await player.page.evaluate(() => document.exitFullscreen());  // as the back key does
    await player.play("absent ReminderDialog");
  }));

  const stores = {
    "refuses to store anything": () => Object.defineProperty(
        IDBFactory.prototype, "open", {value: () => { throw new DOMException("refused", "SecurityError"); }}),
    "has no room": () => { IDBObjectStore.prototype.put = function() { this.transaction.abort(); }; },
  };
  for (const [fault, prepare] of Object.entries(stores)) {
    it(`a browser that ${fault} says so before a guest begins`,
       () => on({...phone, prepare}, server.address, player => player.play(`
         expect message 游客的进度会丢失
         press BaseAlert/confirmBtn
         press QuickStartBtn
         expect ReminderDialog`)));
  }

  it("two open pages cost no guest the commander", () => on(phone, server.address, async player => {
    const other = await player.another(server.address);
    for (const page of [player, other]) {
      await page.page.bringToFront();
      await begin(page);
    }
    await other.restart();
    const accounts = await other.page.evaluate(() => FS.readFile("/profile/accounts.json", {encoding: "utf8"}));
    assert.strictEqual(accounts.match(/"token"/g).length, 2, accounts);
  }));

  const lacks = {
    "is too old": ["浏览器太旧", () => { WebAssembly.Instance = () => { throw new EvalError; }; }],
    "has no graphics": ["图形加速", () => {
      const getContext = HTMLCanvasElement.prototype.getContext;
      HTMLCanvasElement.prototype.getContext = function(kind, ...rest) {
        return kind === "2d" ? getContext.call(this, kind, ...rest) : null;
      };
    }],
  };
  for (const [lack, [words, prepare]] of Object.entries(lacks)) {
    it(`a browser that ${lack} says so instead of loading for ever`, async () => {
      const player = await Player.open(server.address, {...phone, prepare});
      try {
        await player.notice(words);
      } finally {
        await player.browser.close();
      }
    });
  }

  it("a phone that is held upright shows the game across",
     () => on({width: 390, height: 844, density: 3}, server.address, async player => {
       await begin(player);
       await player.play(`
         type xsyd_0004_5 Upright
         press CreateRole/confirmBtn
         expect SelectOneTank`);
     }));

  it("a phone's keyboard writes Chinese", () => on(phone, server.address, async player => {
    await begin(player);
    const before = (await player.until("xsyd_0004_5")).text;
    await player.press("xsyd_0004_5");
    await player.page.$eval("#typing", input => input.select());
    await player.device.send("Input.imeSetComposition", {text: "tie", selectionStart: 3, selectionEnd: 3});
    await player.expect("xsyd_0004_5", before);  // not a letter of what still becomes Chinese
    await player.device.send("Input.insertText", {text: "铁壁先锋"});
    await player.expect("xsyd_0004_5", "铁壁先锋");
    await player.press("xsyd_0004_5");
    await player.device.send("Input.imeSetComposition", {text: "7", selectionStart: 1, selectionEnd: 1});
    await player.tap();  // and not lose the last word
    await player.expect("xsyd_0004_5", "铁壁先锋7");
    await player.type("xsyd_0004_5", "铁壁先锋".repeat(9));
    const full = (await player.until("xsyd_0004_5")).text;
    await player.press("xsyd_0004_5");
    await player.page.$eval("#typing", input => input.setSelectionRange(1, 1));
    await player.page.keyboard.type("7");
    await player.expect("xsyd_0004_5", full);  // not without its end
    await player.tap();
    await player.play(`
      press CreateRole/confirmBtn
      expect SelectOneTank`);
  }));

  it("a phone that slept takes what is typed and the tap on a button after it",
     () => on(phone, server.address, async player => {
       await begin(player);
       await player.sleep();
       await player.wakeUp();
       await player.press("xsyd_0004_5");
       await player.page.waitForSelector("#typing");
       await player.rest();
       const {x, y} = await player.until("CreateRole/confirmBtn");
       await player.page.touchscreen.touchStart(x, y);
       await player.page.waitForSelector("#typing", {hidden: true});
       await player.page.touchscreen.touchEnd();
       await player.play("expect SelectOneTank");
     }));

  it("a phone's back key closes dialogs, and the browser asks before it leaves the page",
     () => on(phone, server.address, async player => {
       await player.play(`
         press loginBtn
         press registerBtn
         back
         absent RegisterDialog
         back`);
       const question = new Promise(done => player.page.once("dialog", done));
       await player.page.evaluate(() => history.back());
       await (await question).dismiss();
       await player.play(`
         press QuickStartBtn
         expect ReminderDialog`);
     }));

  it("a phone copies text within a touch",
     () => on(phone, server.address, async player => {
       await player.tap();  // the first touch fills the screen, and allows nothing else
       await player.page.evaluate(() => document.addEventListener("touchend", () => {
         window.copied = copyToClipboard("铁壁");
       }));
       await player.tap();
       assert.strictEqual(await player.page.evaluate(() => window.copied), true);
     }));

  it("a phone can keep the game on its home screen", () => on(phone, server.address, async player => {
    const {errors, data} = await player.device.send("Page.getAppManifest");
    assert.deepStrictEqual(errors, []);
    for (const {src, sizes} of JSON.parse(data).icons) {
      const size = await player.page.evaluate(async src => {
        const icon = await createImageBitmap(await (await fetch(src)).blob());
        return `${icon.width}x${icon.height}`;
      }, src);
      assert.strictEqual(size, sizes);
    }
    const {installabilityErrors} = await player.device.send("Page.getInstallabilityErrors");
    assert.deepStrictEqual(installabilityErrors, []);
  }));
});
