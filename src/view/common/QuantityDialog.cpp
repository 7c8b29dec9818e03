#include "view/common/QuantityDialog.h"

#include <algorithm>

#include "view/common/StandardButton.h"
#include "widget/InputBox.h"
#include "widget/Toast.h"

namespace {
constexpr std::pair<const char*, int> kSteps[] = {
    {"minus10Btn", -10}, {"minusBtn", -1}, {"addBtn", 1}, {"add10Btn", 10}};
}

QuantityDialog::QuantityDialog(std::string_view layout, int64_t most)
    : BaseDialog(layout), most_(std::max<int64_t>(1, most)) {
  for (const auto& [button, step] : kSteps) {
    find<Button>(button).onClick([this, step = step] {
      if (leadsOn(step)) return choose(quantity_ + step);
      toast(step < 0 ? "至少选择1件" : "现在最多选择" + std::to_string(most_) + "件");
    });
  }
  find<Button>("cancelBtn").onClick([this] { close(); });
  orderAnswers(find<Button>("sureBtn"), find<Button>("cancelBtn"));
  useFrame(5);
}

void QuantityDialog::letType() {
  input_ = &addInput(find("sellNode"), "1", int(std::to_string(most_).size()));
  input_->onChange([this] { read(); });
  input_->onEnter([this] { choose(quantity_); });
}

void QuantityDialog::choose(int64_t quantity) {
  quantity_ = std::clamp<int64_t>(quantity, 1, most_);
  // The box offers 1 as a hint, so that the first digit typed takes its place.
  const std::string number = std::to_string(quantity_);
  if (input_ && input_->text() != number) input_->setText(quantity_ == 1 ? "" : number);
  show();
}

bool QuantityDialog::leadsOn(int step) const {
  return step < 0 ? quantity_ > 1 : quantity_ < most_;
}

// A step that leads nowhere is grey; the disabled picture would hide how far it goes.
void QuantityDialog::show() {
  for (const auto& [name, step] : kSteps) {
    find(name).setDimmed(!leadsOn(step));
  }
  showQuantity();
}

// An emptied box means one until the player has typed on.
void QuantityDialog::read() {
  const std::string text = input_->text();
  int64_t number = 0;
  for (const char letter : text) {
    if (letter >= '0' && letter <= '9') number = std::min(most_, number * 10 + (letter - '0'));
  }
  if (!text.empty()) return choose(number);
  quantity_ = 1;
  show();
}
