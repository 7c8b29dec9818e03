#include "view/debug/Gallery.h"

#include <functional>
#include <map>
#include <stdexcept>

#include "view/Alert.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr const char* kTitle = "Resources/common/title/baifang.png";

// A content without a frame of its own, in each of the frames.
class Framed : public BaseDialog {
 public:
  explicit Framed(int style) : BaseDialog("view/common/BuyOrUseDialog") {
    useFrame(style, style == 5 ? "" : kTitle);
    closeOutside();
  }
};

class Headed : public BaseView {
 public:
  Headed() : BaseView("view/common/Loading") { useHeader("Resources/common/title/train_title.png"); }
};

const std::map<std::string, std::function<void()>>& gallery() {
  static const std::map<std::string, std::function<void()>> all{
      {"notice", [] { notice("补给已经发完，请指挥官明天再来。"); }},
      {"confirm", [] { confirm("确定要分解这辆坦克吗？", [] { toast("分解成功"); }); }},
      {"long-notice",
       [] {
         notice(
             "第三装甲师已经抵达前线。指挥官，请检查每一辆坦克的弹药、燃油和乘员，"
             "然后在地图上选择进攻的方向。敌人的反坦克炮藏在村庄的东侧，请不要从公路直接进攻。");
       }},
      {"toast", [] { toast("今日已领取"); }},
      {"gain", [] { toastGain("Resources/common/icon/coin/3.png", 12500); }},
      {"critical-gain", [] { toastGain("Resources/common/icon/coin/5.png", 60, true); }},
      {"text-gain", [] { toastText("战车经验 +1200", true); }},
      {"reputation", [] { toastReputation(12345); }},
      {"medals", [] { toastMedals(3, "Resources/common/icon/coin/1.png", 200); }},
      {"header", [] { openView<Headed>(); }},
      {"frame-1", [] { openView<Framed>(1); }},
      {"frame-2", [] { openView<Framed>(2); }},
      {"frame-3", [] { openView<Framed>(3); }},
      {"frame-4", [] { openView<Framed>(4); }},
      {"frame-5", [] { openView<Framed>(5); }},
      {"frame-6", [] { openView<Framed>(6); }},
  };
  return all;
}

}  // namespace

void openFromGallery(const std::string& name) {
  const auto entry = gallery().find(name);
  if (entry != gallery().end()) return entry->second();
  std::string names;
  for (const auto& [known, open] : gallery()) names += " " + known;
  throw std::runtime_error("the gallery has no " + name + ", but" + names);
}
