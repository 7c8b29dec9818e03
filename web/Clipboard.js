// Within the touch that asked for it: only then browsers allow it, and tell at once whether they did.
function copyToClipboard(text) {
  const field = document.createElement("textarea");
  field.value = text;
  field.readOnly = true;  // opens no keyboard
  field.style.position = "fixed";
  field.style.userSelect = "text";
  document.body.append(field);
  field.focus();
  field.select();
  const copied = document.execCommand("copy");
  field.remove();
  Module.canvas.focus();
  return copied;
}
