// Plays a script of tests/scripts/ in a browser, with real touches on the page:
//
//   node play.js https://localhost:8443/ guide.txt [WIDTH HEIGHT DENSITY]
//
// Knows the verbs that need nothing but eyes and a finger.
const fs = require("fs");
const path = require("path");
const puppeteer = require("puppeteer-core");

const [address, script, width = 800, height = 360, density = 2] = process.argv.slice(2);
const sleep = seconds => new Promise(done => setTimeout(done, 1000 * seconds));

function read(file) {
  return fs.readFileSync(file, "utf8").split("\n").flatMap((text, i) => {
    const line = text.replace(/(^| )#.*/, "").trim();
    const [verb, node, ...rest] = line.split(" ");
    if (verb === "include") return read(path.join(path.dirname(file), node));
    return line ? [{place: `${file}:${i + 1}: ${line}`, verb, node, text: rest.join(" ")}] : [];
  });
}

const begun = page => page.waitForFunction(() => !document.getElementById("notice").textContent);

async function play(page) {
  const look = async node => {
    const look = () => page.evaluate(node => Module.ccall("look", "string", ["string"], [node]), node);
    let seen;
    while ((seen = await look()) === "moving") await sleep(0.05);
    const [, x, y, text] = seen.match(/^(\S+) (\S+) ([^]*)/) || [];
    return x && {x: x * width, y: y * height, text};
  };
  // Answers take their time.
  const until = async (what, seen) => {
    for (let tries = 0; tries < 100; ++tries, await sleep(0.1)) {
      const node = await look(what);
      if (seen(node)) return node;
    }
    throw new Error("the screen doesn't show it");
  };
  const touch = async (x, y) => {
    await page.touchscreen.touchStart(x, y);
    await sleep(0.05);
    await page.touchscreen.touchEnd();
    await sleep(0.2);
  };
  const verbs = {
    press: async node => {
      const {x, y} = await until(node, node => node);
      await touch(x, y);
    },
    drag: async (from, to) => {
      const start = await until(from, node => node), end = await until(to, node => node);
      await page.touchscreen.touchStart(start.x, start.y);
      for (let i = 1; i <= 12; ++i) {
        await page.touchscreen.touchMove(start.x + (end.x - start.x) * i / 12,
                                         start.y + (end.y - start.y) * i / 12);
        await sleep(0.02);
      }
      await page.touchscreen.touchEnd();
    },
    expect: (node, text) => until(node, node => node && node.text.includes(text)),
    absent: async node => { if (await look(node)) throw new Error("it is there"); },
    tap: () => touch(width / 2, height / 2),
    back: () => page.goBack(),
    wait: node => sleep(Math.min(node, 30)),
    screenshot: node => page.screenshot({path: node}),
    restart: async () => {
      await page.reload();
      await begun(page);
    },
    type: async (node, text) => {
      await verbs.press(node);
      await page.$eval("#typing", input => { input.value = ""; });
      await page.keyboard.type(text);
      await page.keyboard.press("Enter");
    },
  };
  for (const line of read(script)) {
    if (process.env.VERBOSE) console.log(line.place);
    try {
      await look("");  // until all has come to rest
      await verbs[line.verb](line.node, line.text);
    } catch (error) {
      throw new Error(`${line.place}: ${error.message}`);
    }
  }
}

(async () => {
  const browser = await puppeteer.launch({
    executablePath: "/usr/bin/chromium",
    args: ["--no-sandbox", "--ignore-certificate-errors", "--use-angle=swiftshader", "--enable-unsafe-swiftshader"],
    defaultViewport: {width: +width, height: +height, deviceScaleFactor: +density, isMobile: true,
                      hasTouch: true, isLandscape: true},
  });
  const [page] = await browser.pages();
  page.on("pageerror", error => console.error(error.message));
  try {
    await page.goto(address);
    await begun(page);
    await play(page);
  } catch (error) {
    console.error(error.message);
    await page.screenshot({path: "failed.png"});
    process.exitCode = 1;
  } finally {
    await browser.close();
  }
})();
