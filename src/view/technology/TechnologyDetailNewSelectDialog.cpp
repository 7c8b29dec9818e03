#include "view/technology/TechnologyDetailNewSelectDialog.h"

#include "rules/garage/Armament.h"
#include "view/common/Rim.h"

TechnologyDetailNewSelectDialog::TechnologyDetailNewSelectDialog(
    std::function<void(int count)> chosen)
    : BaseDialog("view/technology/TechnologyDetailNewSelectDialog") {
  for (size_t i = 0; i < armingCounts.size(); ++i) {
    auto& card = find<Widget>("Image_" + std::to_string(i + 1));
    addRim(card);
    card.onClick([this, chosen, count = armingCounts[i]] {
      close();
      chosen(count);
    });
  }
  useCloseControl();
  closeOutside();
}
