// Loads the game, and again if the network failed.
document.querySelector("#notice a").remove();
const {game} = document.currentScript.dataset;
function load() {
  const script = document.createElement("script");
  script.src = game;
  script.onerror = () => {
    script.remove();
    setTimeout(load, 2000);
  };
  document.body.append(script);
}

// A program that does nothing but catch an exception: the newest of what the game needs. Some browsers
// understand it and still refuse to run it, since they don't know how the server allows programs.
const newest = [0, 97, 115, 109, 1, 0, 0, 0, 1, 4, 1, 96, 0, 0, 3, 2, 1, 0, 10, 8, 1, 6, 0, 6, 64, 25, 11, 11];
let runs = false;
try {
  new TransformStream();
  new WebAssembly.Instance(new WebAssembly.Module(new Uint8Array(newest)));
  runs = true;
} catch (error) {}  // old browsers read this file as well
if (runs)
  load();
else
  document.getElementById("notice").textContent = "这个浏览器太旧，运行不了游戏。请更新它，或换一个浏览器打开本页。";
