// A server of its own, which hands out the page and can be started anew.
const fs = require("fs");
const os = require("os");
const path = require("path");
const {execFileSync, spawn} = require("child_process");

class Server {
  static async start() {
    const server = new Server();
    server.home = fs.mkdtempSync(path.join(os.tmpdir(), "server-"));
    server.port = 0;
    const own = "req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 -subj /CN=localhost -keyout key.pem -out certificate.pem";
    execFileSync("openssl", own.split(" "), {cwd: server.home, stdio: "ignore"});
    await server.begin();
    return server;
  }

  async begin() {
    const build = path.join(__dirname, "../../build");
    const options = {
      port: this.port,
      storage: path.join(this.home, "game.sqlite"),
      certificate: path.join(this.home, "certificate.pem"),
      key: path.join(this.home, "key.pem"),
      pages: build + "-web/pages",
    };
    this.process = spawn(path.join(build, "ferrovant-server"),
                         Object.entries(options).flatMap(([name, value]) => ["--" + name, value]),
                         {stdio: ["ignore", "pipe", "inherit"]});
    this.ended = new Promise(done => this.process.on("exit", done));
    this.port = await new Promise((done, fail) => {
      this.process.stdout.on("data", text => {
        const [, port] = /port (\d+)/.exec(text) || [];
        if (port) done(port);
      });
      this.ended.then(() => fail(new Error("the server doesn't start")));
    });
    this.address = `https://localhost:${this.port}/`;
  }

  end() {
    this.process.kill();
    return this.ended;
  }

  async close() {
    await this.end();
    fs.rmSync(this.home, {recursive: true});
  }
}

module.exports = {Server};
