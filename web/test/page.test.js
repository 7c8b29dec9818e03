const path = require("node:path");
const {describe, it} = require("node:test");
const {Line} = require("./Line");
const {Player} = require("./Player");

const port = process.env.SERVER_PORT;
const server = `https://localhost:${port}/`;
const guide = path.join(__dirname, "../../tests/scripts/guide.txt");
const devices = {
  phone: {width: 800, height: 360, density: 3},
  tablet: {width: 1024, height: 768, density: 2},
};

async function on(device, address, play) {
  const player = await Player.start(address, device);
  try {
    await play(player);
  } finally {
    await player.browser.close();
  }
  player.checkErrors();
}

describe("in a browser", {concurrency: 3, timeout: 14 * 60 * 1000}, () => {
  for (const [name, device] of Object.entries(devices)) {
    it(`a ${name} leads a new player through the guide and its fights`,
       () => on(device, server, player => player.playFile(guide)));

    it(`a ${name} that loses its connection plays on`, async () => {
      const line = await Line.to(port);
      try {
        await on(device, `https://localhost:${line.port}/`, async player => {
          await player.play(`
            press QuickStartBtn
            press ReminderDialog/confirmBtn
            press skipBtn`);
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

    it(`a ${name} takes a game over from another`, () => on(device, server, async first => {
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
      await on(device, server, async second => {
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
});
