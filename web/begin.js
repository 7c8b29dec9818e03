// Loads the game, and again if the network failed.
document.querySelector("#notice a").remove();
const {game} = document.currentScript.dataset;
(function load() {
  const script = document.createElement("script");
  script.src = game;
  script.onerror = () => {
    script.remove();
    setTimeout(load, 2000);
  };
  document.body.append(script);
})();
