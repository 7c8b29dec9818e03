#include "view/garage/StrengthDialog.h"

#include "engine/Text.h"
#include "manager/Game.h"

namespace {

constexpr float kRow = 56;

class Row : public BaseItem {
 public:
  explicit Row(const StrengthSource& source) : BaseItem("view/garage/StrengthRow") {
    find<Text>("name").setText(source.name);
    constexpr std::pair<const char*, AttributeType> columns[] = {
        {"attack", AttributeType::Attack},
        {"defence", AttributeType::Defence},
        {"hp", AttributeType::Hp}};
    Attributes rest = source.gain;
    for (const auto& [node, type] : columns) {
      find<Text>(node).setText(rest[type] ? gainText(type, rest[type]) : "");
      rest[type] = 0;
    }
    std::string others;
    int shown = 0;  // the garage lists them all
    for (int type = 1; type <= int(AttributeType::CriticalArmour); ++type) {
      const auto kind = AttributeType(type);
      if (rest[kind] != 0 && ++shown <= 3)
        others += (others.empty() ? "" : " ") + gainText(kind, rest[kind]);
    }
    auto& text = find<Text>("others");
    text.setMaxWidth(386);
    text.setText(others);
  }
};

}  // namespace

StrengthDialog::StrengthDialog(TankId tank)
    : ListDialog(
          "Resources/strong/sources.png",
          [this](int row) { return std::make_unique<Row>(sources_[size_t(row)]); }, kRow) {
  for (const StrengthSource& source : sourcesOf(tables(), user().player(), tank)) {
    if (source.gain != Attributes{}) sources_.push_back(source);
  }
  showRows(int(sources_.size()));
}
