function copyToClipboard(text) {
  navigator.clipboard?.writeText(text).catch(() => {});
  return !!navigator.clipboard;
}
