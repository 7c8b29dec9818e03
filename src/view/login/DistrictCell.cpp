#include "view/login/DistrictCell.h"

std::string districtName(const DistrictInfo& district) {
  return std::to_string(district.number) + "服  " + district.name;
}

std::string districtStatus(const DistrictInfo& district) {
  return district.status.empty() ? "" : "（" + district.status + "）";
}

DistrictCell::DistrictCell(std::span<const DistrictInfo> districts,
                           const std::function<void(int)>& pick)
    : BaseItem("view/login/DistrictCell") {
  for (size_t i = 0; i < 2; ++i) {
    const std::string slotName = "district_" + std::to_string(i + 1);
    auto& slot = layout().find<Widget>(slotName);
    slot.setVisible(i < districts.size());
    if (i >= districts.size()) continue;
    const DistrictInfo& district = districts[i];
    auto& name = slot.find<Text>(slotName + "_name");
    name.setText(districtName(district));
    name.setMaxWidth(nameWidth);
    slot.find<Text>(slotName + "_status").setText(districtStatus(district));
    slot.find(slotName + "_portrait").setVisible(district.head != 0);  // a role of one's own
    slot.onClick([pick, number = district.number] { pick(number); });
  }
}
