// Gives the letter's pixels: white, with room for its outline, and its baseline at its height.
function drawLetter(letter, side, pixels, outline) {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = side;
  const context = canvas.getContext("2d");
  context.fillStyle = context.strokeStyle = "white";
  context.lineJoin = "round";
  context.lineWidth = 2 * outline;
  context.font = `bold ${pixels}px sans-serif`;
  const width = context.measureText(letter).width;  // emoji are wider than a letter's place
  if (width > pixels) context.font = `bold ${pixels * pixels / width}px sans-serif`;
  if (outline) context.strokeText(letter, outline, outline + pixels);
  context.fillText(letter, outline, outline + pixels);
  return context.getImageData(0, 0, side, side).data;
}
