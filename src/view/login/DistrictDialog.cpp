#include "view/login/DistrictDialog.h"

#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "view/login/DistrictCell.h"

namespace {
constexpr Rect kListArea{-347.5f, -206, 695, 362};  // within the panel's rules
}  // namespace

DistrictDialog::DistrictDialog(std::function<void(int)> picked)
    : BaseDialog("view/login/DistrictDialog"), picked_(std::move(picked)) {
  useCloseControl();
  closeOutside();
  const LoginModel& model = loginModel();
  const auto* last =
      model.account() ? model.findDistrict(model.account()->account.district) : nullptr;
  auto& name = layout().find<Text>("districtName");
  name.setText(last ? districtName(*last) : "暂无");
  name.setMaxWidth(DistrictCell::nameWidth);
  layout().find<Text>("statusTxt").setText(last ? districtStatus(*last) : "");
  auto& confirm = layout().find<Widget>("confirmBtn");
  confirm.setVisible(last != nullptr);
  if (last) confirm.onClick([this, number = last->number] { pick(number); });

  auto& list = layout().find("container").make<ScrollView>();
  list.setName("districts");
  list.setPosition({kListArea.x, kListArea.y});
  list.setSize({kListArea.width, kListArea.height});
  const std::span<const DistrictInfo> districts = model.districts();
  const size_t rows = (districts.size() + 1) / 2;
  list.setInnerSize({kListArea.width, DistrictCell::box.height * float(rows)});
  list.setBounce(true);
  float top = list.innerSize().height;
  for (size_t i = 0; i < districts.size(); i += 2) {
    top -= DistrictCell::box.height;
    auto& row = list.content().make<DistrictCell>(
        districts.subspan(i, std::min<size_t>(2, districts.size() - i)),
        [this](int number) { pick(number); });
    row.setName("row" + std::to_string(i / 2 + 1));
    row.setPosition({0, top - 9});  // the design's slots lie in a higher box
  }
}

void DistrictDialog::pick(int district) {
  close();
  if (picked_)
    picked_(district);
  else
    loginModel().choose(district);
}
