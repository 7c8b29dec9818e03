/*
 * Shows one large figure with a bar, a box of facts at either side, and a hint with buttons at the
 * foot. The constructor passes empty values to the show methods, which hides the bar and the boxes
 * until a derived view fills them.
 */
#include "view/template/FieldView.h"

#include "engine/Text.h"

namespace {

// Visibility depends on the facts alone: a title without facts isn't shown.
void showBox(Node& box, std::string_view title, const std::vector<Fact>& facts) {
  box.setVisible(!facts.empty());
  box.find<Text>("title").setText(title);
  showFacts(box.find<ScrollView>("facts"), facts);
}

}  // namespace

FieldView::FieldView(std::string_view title, std::string_view background)
    : BaseView("view/template/FieldView") {
  addBackground(background);
  useHeader(title);
  showBar(0, "");
  showState("", {});
  showTop("", {});
  hint("");
}

void FieldView::showFigure(std::string_view picture, std::string_view name) {
  Node& figure = find("figure");
  fitPicture(figure.find<ImageView>("picture"), picture);
  figure.find<Text>("name").setText(name);
}

void FieldView::showBar(float percent, std::string_view progress) {
  Node& bar = find("figure/barBg");
  bar.setVisible(!progress.empty());
  bar.find<LoadingBar>("bar").setPercent(percent);
  bar.find<Text>("progress").setText(progress);
}

void FieldView::showState(std::string_view title, const std::vector<Fact>& facts) {
  showBox(find("state"), title, facts);
}

void FieldView::showTop(std::string_view title, const std::vector<Fact>& facts) {
  showBox(find("top"), title, facts);
}

void FieldView::hint(std::string_view text) {
  find<Text>("foot/hint").setText(text);
}

Button& FieldView::act(std::string_view caption, std::function<void()> click) {
  auto& button = find<Button>("foot/redBtn");
  // There is one red button, and each call gives it a new caption and click. It is enabled again
  // here, so a caller who wants it disabled must do so afterwards, through the returned reference.
  button.enable();
  button.setTitle(caption);
  button.onClick(std::move(click));
  return button;
}

StandardButton& FieldView::choice(int number, std::string_view caption,
                                  std::function<void()> click) {
  // Number 1 is the right one of the two spots, next to the red button; other numbers go to the
  // left one.
  Node& spot = find(number == 1 ? "foot/blueBtn2" : "foot/blueBtn");
  return putButton(spot, StandardButton::Skin::Blue, caption, std::move(click));
}
