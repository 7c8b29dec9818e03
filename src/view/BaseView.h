#pragma once

#include <optional>

#include "rules/Ids.h"
#include "view/BaseItem.h"
#include "view/style/Material.h"
#include "view/type/SoundType.h"

class DialogBaseStyle;
class ViewStyle1;

// A screen that fills the stage. Open it with openView<MailView>(...).
class BaseView : public BaseItem {
 public:
  explicit BaseView(std::string_view layout, const HandlerProvider& provider = {});

  // Off the screen at once; destroyed when the frame is over, so a button may close its own screen.
  void close();

  // The back key, when this is the topmost screen.
  virtual void back() { close(); }

  // Called when it is the topmost screen again, and when a day turns meanwhile.
  virtual void resumed() {}

  // Selects that tank, for what leads here because of it.
  virtual void lookAt(TankId) {}

  // Whether nothing below it can be seen.
  virtual bool opaque() const { return true; }

  // Called with true when it becomes the topmost screen, with false when another one covers it.
  virtual void setTop(bool) {}

  // Whether an announcement may come over it. A battle lets it wait until it is over.
  virtual bool interruptible() const { return true; }

  // Whether it is still showing something that nobody should speak over, such as cards that turn.
  virtual bool isArriving() const { return false; }

  // How far below the screen's upper edge messages appear: between the title and the content.
  virtual float messageDepth() const { return 86; }

  // The music from this screen on; without one of its own that of the screen below goes on.
  virtual std::optional<SoundType> music() const { return {}; }

  // Lays itself out in the stage: when it opens, and when the screen changes its shape.
  virtual void fit();

  // Expires when the screen is destroyed.
  std::weak_ptr<void> life() const { return life_; }

 protected:
  // For a layout without an exit: a header with this picture as title, the way back and the way
  // home.
  void useHeader(std::string_view title);

  // Some designs leave the picture behind them to their view.
  void addBackground(std::string_view picture);

  // Wind blows over the background, which shows a place outdoors.
  void letWindBlow();

  // For a design whose controls hang on the picture behind them: the picture grows with the screen,
  // they don't.
  void freeBackground(std::string_view node, std::string_view picture);

 private:
  struct Background {
    Node* node;
    Vec2 scale;
  };
  std::vector<Background> backgrounds_;
  ViewStyle1* header_ = nullptr;
  std::shared_ptr<void> life_ = std::make_shared<int>();
};

// A screen over others: dims them and takes their touches.
class BaseDialog : public BaseView {
 public:
  explicit BaseDialog(std::string_view layout, const HandlerProvider& provider = {});
  ~BaseDialog() override;

  bool opaque() const override { return false; }
  void setTop(bool top) override;
  void draw(Canvas& canvas, const Transform& parent, Color tint) override;
  void fit() override;
  float messageDepth() const override;

 protected:
  // For a layout without a frame: puts it in the middle of one, with this picture as title and a
  // close control. The styles are those of DialogBaseStyle.
  void useFrame(int style, std::string_view title = {});

  // What the frame and the content are made of. Rows that come later take it by `setMaterial(*row,
  // material())`; ListDialog and OfferDialog see to theirs.
  void useMaterial(Material material);
  Material material() const { return material_; }

  // A layout with a face of its own but no way out gets a close control at its corner.
  void useCloseControl();
  // The same where the layout has an area for it, but no picture.
  void useCloseControl(std::string_view area);

  // Wraps an action of the screen that opened this dialog: it does nothing once that screen is
  // gone.
  std::function<void()> forOpener(std::function<void()> action) const;

  // A tap beside the dialog closes it. Not for dialogs that ask something.
  void closeOutside();
  // A tap on the dialog closes it as well.
  void closeAnywhere();

  // For what is shown only once, such as awards. Whatever would close it before it can have been
  // seen was meant for the screen before: back() asks for that.
  void stayUntilSeen();
  bool isSeen() const { return !unseen_; }

 private:
  Rect contentBox() const;  // bounding box of everything that the layout shows
  void fitFrame();

  // The one that dims the screen now. It still does when it has closed in this frame.
  static inline const BaseDialog* dimming_ = nullptr;
  const bool isDarkBefore_ = dimming_ != nullptr;

  std::weak_ptr<void> opener_;
  Panel* backdrop_;  // takes all touches beside the dialog
  Subscription growing_, unseen_;
  Material material_ = Material::Steel;
  DialogBaseStyle* frame_ = nullptr;
  Node* front_ = nullptr;  // parts of the frame that lie over the content
  Button* close_ = nullptr;
};
