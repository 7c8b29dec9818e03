#pragma once

#include "view/BaseItem.h"

// A screen that fills the stage. Open it with openView<MailView>(...).
class BaseView : public BaseItem {
 public:
  explicit BaseView(std::string_view layout, const HandlerProvider& provider = {});

  // Off the screen at once; destroyed when the frame is over, so a button may close its own screen.
  void close();

  // The back key, when this is the topmost screen.
  virtual void back() { close(); }

  // Called when it is the topmost screen again.
  virtual void resumed() {}

  // Whether nothing below it can be seen.
  virtual bool opaque() const { return true; }

  // Lays itself out in the stage: when it opens, and when the screen changes its shape.
  virtual void fit();

 private:
  struct Background {
    Node* node;
    Vec2 scale;
  };
  std::vector<Background> backgrounds_;
};

// A screen over others: dims them and takes their touches.
class BaseDialog : public BaseView {
 public:
  explicit BaseDialog(std::string_view layout, const HandlerProvider& provider = {});

  bool opaque() const override { return false; }
  void fit() override;

 protected:
  // A tap beside the dialog closes it. Not for dialogs that ask something.
  void closeOutside();

 private:
  Widget* backdrop_;
};
