// Many phones never turn a page: held upright, this one shows the game across all the same. The game
// doesn't know, so its canvas and touches are turned back for it.
const upright = matchMedia("(orientation: portrait) and (pointer: coarse)");

Module.canvas.getBoundingClientRect = function() {
  const {x, y, width, height} = Element.prototype.getBoundingClientRect.call(this);
  return upright.matches ? new DOMRect(0, 0, height, width) : new DOMRect(x, y, width, height);
};

for (const kind of ["touchstart", "touchmove", "touchend", "touchcancel"]) {
  Module.canvas.addEventListener(kind, event => {
    if (!upright.matches || !event.isTrusted) return;
    event.stopImmediatePropagation();
    const turned = new Event(kind, {bubbles: true, cancelable: true});
    for (const touches of ["touches", "changedTouches", "targetTouches"]) {
      turned[touches] = Array.from(event[touches], ({identifier, clientX, clientY}) =>
                                   ({identifier, clientX: clientY, clientY: innerWidth - clientX}));
    }
    if (!Module.canvas.dispatchEvent(turned)) event.preventDefault();
  });
}
