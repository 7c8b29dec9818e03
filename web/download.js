// Asks for a file until it comes: phones lose their network for moments, and what is on its way then
// may never end. `read` takes what is needed out of the answer.
async function download(file, read, priority = "auto") {
  for (let patience = 30000;; patience *= 2) {
    const begun = Date.now(), control = new AbortController();
    const watch = setInterval(() => {
      if (Date.now() > Math.max(begun, download.heard) + patience) control.abort();
    }, 1000);
    try {
      const answer = await fetch(file, {priority, signal: control.signal});
      if (answer.status < 500) return await read(answer);
    } catch (error) {
      if (error instanceof WebAssembly.CompileError || error instanceof WebAssembly.LinkError) throw error;
    } finally {
      clearInterval(watch);
    }
    await new Promise(done => setTimeout(done, 2000));
  }
}
download.heard = 0;  // when a part of a large file came last: a slow line isn't a dead one
