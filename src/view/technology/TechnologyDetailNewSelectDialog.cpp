#include "view/technology/TechnologyDetailNewSelectDialog.h"

#include "rules/garage/Armament.h"

TechnologyDetailNewSelectDialog::TechnologyDetailNewSelectDialog(
    std::function<void(int count)> chosen)
    : BaseDialog("view/technology/TechnologyDetailNewSelectDialog") {
  for (size_t card = 0; card < armingCounts.size(); ++card) {
    find<Widget>("Image_" + std::to_string(card + 1))
        .onClick([this, chosen, count = armingCounts[card]] {
          close();
          chosen(count);
        });
  }
  useCloseControl();
  closeOutside();
}
