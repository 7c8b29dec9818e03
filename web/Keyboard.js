// A phone shows its keyboard, with all that it knows of Chinese, only for an input of the page.
const keyboard = {
  input: null,
  take() {},  // hands on what is typed

  open(text, secret, lines) {
    this.close();
    const input = this.input = document.createElement(lines ? "textarea" : "input");
    if (secret) input.type = "password";
    input.id = "typing";
    input.autocomplete = "off";
    // A password that is shown must not differ from the one typed where it is hidden.
    input.autocapitalize = "off";
    input.setAttribute("autocorrect", "off");
    input.enterKeyHint = "done";
    input.value = text;
    this.take = () => {
      const taken = ccall("typed", "string", ["string"], [input.value]);
      if (taken === input.value) return;
      const place = input.selectionEnd - (input.value.length - taken.length);
      input.value = taken;
      input.setSelectionRange(place, place);
    };
    // Not what is still to become Chinese.
    input.oninput = event => event.isComposing || this.take();
    input.addEventListener("compositionend", this.take);
    input.onblur = () => this.input === input && _typedAll(false);
    input.onkeydown = event => {
      event.stopPropagation();
      if (event.isComposing || event.keyCode === 229) return;  // the latter ends Chinese words in Safari
      if (event.key === "Escape") _typedAll(false);
      if (event.key === "Tab") {
        event.preventDefault();
        _typedTab();
      }
      if (event.key === "Enter" && !lines) {
        _typedAll(true);
        if (matchMedia("(pointer: coarse)").matches) _typedAll(false);  // it covers half a phone
      }
    };
    document.body.append(input);
    input.focus();
  },

  close() {
    const input = this.input;
    this.input = null;
    this.take = () => {};
    input?.remove();
  },
};

// To many keyboards each word is unfinished until the next begins: a touch elsewhere finishes it.
addEventListener("pointerdown", () => keyboard.take(), true);
