#include "engine/Text.h"
#include "model/StrongModel.h"
#include "view/Entrance.h"
#include "view/template/ListDialog.h"
#include "view/template/ListRow.h"
#include "widget/ViewStack.h"

namespace {

// "How do I grow stronger?", answered from what this player has.
class StrongDialog : public ListDialog {
 public:
  StrongDialog()
      : ListDialog("Resources/strong/title.png",
                   [this](int row) { return rowOf(ways_[size_t(row)]); }) {
    show();
  }
  void resumed() override { show(); }

 private:
  void show() {
    ways_ = improvements();
    showRows(int(ways_.size()));
  }

  static std::unique_ptr<Node> rowOf(const Improvement& way) {
    auto row = std::make_unique<ListRow>(
        ListRow::Content{.icon = pictureOfWay(way.module), .name = way.name, .line = way.line});
    auto& line = row->find<Text>("line");
    line.setMaxWidth(620);
    line.setText(way.line);
    redButton(*row, "前往", [module = way.module, tank = way.tank] { openModule(module, tank); });
    return row;
  }

  std::vector<Improvement> ways_;
};

const Entrance entrance{ModuleType::Stronger, [] { openView<StrongDialog>(); }};

}  // namespace
