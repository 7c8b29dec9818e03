// Asks for a file until it comes: phones lose their network for moments, and what is on its way then
// may never end. `read` takes what is needed out of the answer. After `patience` seconds in which
// nothing came at all, it is asked for anew.
async function download(file, read, priority = "auto", patience = 30) {
  for (let longest = patience;; longest = 2 * patience) {
    const begun = Date.now(), control = new AbortController();
    let silent = false;
    const watch = setInterval(() => {
      const before = silent;
      silent = Date.now() > Math.max(begun, download.heard) + 1000 * longest;
      if (silent && before) control.abort();  // what came while the page was busy has been heard now
    }, 1000);
    try {
      const answer = await fetch(file, {priority, signal: control.signal});
      if (answer.status < 500) return await read(answer);
    } catch (error) {
      if (error instanceof WebAssembly.CompileError || error instanceof WebAssembly.LinkError) throw error;
    } finally {
      clearInterval(watch);
    }
    if (!control.signal.aborted) await new Promise(done => setTimeout(done, 2000));
  }
}
download.heard = 0;  // when a part of any file came last: a slow line isn't a dead one

// An answer that tells of each part that comes.
function heard(answer, follow = () => {}) {
  const parts = new TransformStream({transform(part, next) {
    download.heard = Date.now();
    follow(part);
    next.enqueue(part);
  }});
  return new Response(answer.body.pipeThrough(parts), {headers: answer.headers});
}
