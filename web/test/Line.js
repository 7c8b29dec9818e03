// A network between the page and the server, which can be cut or fall silent.
const net = require("net");

class Line {
  static async to(port) {
    const line = new Line();
    line.ends = new Set();
    line.server = net.createServer({pauseOnConnect: true}, near => {
      const far = net.connect(port, "localhost");
      for (const [from, to] of [[near, far], [far, near]]) {
        line.ends.add(from);
        from.on("error", () => {});
        from.on("close", () => { line.ends.delete(from); to.destroy(); });
        from.pipe(to);
      }
    });
    await new Promise(done => line.server.listen(0, "localhost", done));
    line.port = line.server.address().port;
    return line;
  }

  cut() {
    for (const end of this.ends) end.destroy();
  }
  // What is open carries nothing any more, and nobody is told.
  silence() {
    for (const end of this.ends) end.unpipe().pause();
  }
  close() {
    this.server.close();
    this.cut();
  }
}

module.exports = {Line};
