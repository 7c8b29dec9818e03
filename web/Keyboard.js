// A phone shows its keyboard, with all that it knows of Chinese, only for an input of the page.
const keyboard = {
  input: null,

  open(text, secret, lines) {
    this.close();
    const input = this.input = document.createElement(lines ? "textarea" : "input");
    if (secret) input.type = "password";
    input.id = "typing";
    input.autocomplete = "off";
    input.enterKeyHint = "done";
    input.value = text;
    // Letters that still are to become Chinese aren't handed on.
    const take = () => {
      const taken = ccall("typed", "string", ["string"], [input.value]);
      if (taken !== input.value) input.value = taken;
    };
    input.oninput = event => event.isComposing || take();
    input.addEventListener("compositionend", take);
    input.onblur = () => this.input === input && _typedAll(false);
    input.onkeydown = event => {
      event.stopPropagation();
      if (event.key === "Enter" && !event.isComposing && !lines) _typedAll(true);
    };
    document.body.append(input);
    input.focus();
  },

  close() {
    const input = this.input;
    this.input = null;
    input?.remove();
  },
};
