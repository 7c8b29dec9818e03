// Asks for a file until it comes: phones lose their network for moments, and what is on its way then
// may never end. `read` takes what is needed out of the answer.
async function download(file, read, priority = "auto") {
  for (let patience = 30000;; patience *= 2) {
    try {
      const answer = await fetch(file, {priority, signal: AbortSignal.timeout?.(patience)});
      if (answer.status < 500) return await read(answer);
    } catch (error) {
      if (error instanceof WebAssembly.CompileError || error instanceof WebAssembly.LinkError) throw error;
    }
    await new Promise(done => setTimeout(done, 2000));
  }
}
