#include "view/technology/TechnologyDetailNewView.h"

#include "engine/Sprite.h"
#include "manager/Game.h"
#include "model/TechnologyModel.h"
#include "rules/Holdings.h"
#include "rules/Unlocks.h"
#include "utils/AwardUtils.h"
#include "utils/TankPictures.h"
#include "view/Alert.h"
#include "view/common/HelpDialog.h"
#include "view/common/RedDot.h"
#include "view/technology/TechnologyDetailNewSelectDialog.h"
#include "widget/Amount.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kHelp = 40;
constexpr const char* kFolder = "Resources/technology/technology_new/";
constexpr Color kEnough{0, 255, 0}, kShort{255, 92, 72}, kRise{255, 0, 0}, kFall{130, 210, 255};
constexpr const char* kGauges[] = {"atk", "def", "blood"};

std::string countText(int count) {
  return count == 1 ? "武装一次" : count == 5 ? "武装五次" : "武装十次";
}

}  // namespace

TechnologyDetailNewView::TechnologyDetailNewView(ArmamentKind kind)
    : BaseView("view/technology/TechnologyDetailNewView"), kind_(kind) {
  useHeader("Resources/technology/technology_new/title.png");
  freeBackground("bg", kFolder + std::string("bg.jpg"));
  find("jianshao_10").setVisible(false);  // beside the canvas, but not beside a longer screen
  find("Image_3").setVisible(false);

  find<Widget>("Button_select2").onClick([this] {
    find("Image_3").setVisible(!find("Image_3").visible());
  });
  for (int slot = 1; slot <= 6; ++slot) {
    find<Widget>("Button_pos_" + std::to_string(slot)).onClick([this, slot] { place(slot); });
  }
  for (int mode = 1; mode <= 3; ++mode) {
    find<Widget>("CheckBox_" + std::to_string(mode)).onClick([this, mode] { choose(mode); });
  }
  find<Widget>("Img_select").onClick([this] {
    openView<TechnologyDetailNewSelectDialog>([this](int count) {
      count_ = count;
      showPrices();
    });
  });
  find<Widget>("Button_left").onClick([this] { turn(); });
  find<Widget>("Button_right").onClick([this] { turn(); });
  find<Widget>("Button_go").onClick([this] {
    if (!isForTheBetter(armamentOf(user().player(), kind_))) return arm();
    const ArmamentPrice& price = priceOf(tables(), kind_, armamentOf(user().player(), kind_).level);
    confirm("上次武装的提升还没有替换，继续武装就会放弃它，并花费" +
                inWords(armingPrice(price, mode_, count_)) + "。确定要继续吗？",
            [this] { arm(); });
  });
  find<Widget>("Button_replace").onClick([this] { replace(); });
  find<Widget>("Button_help").onClick([] { openHelp(kHelp); });

  choose(mode_);
  show();
  changed_ = user().onChange([this] { show(); });
}

void TechnologyDetailNewView::turn() {
  kind_ = kind_ == ArmamentKind::Force ? ArmamentKind::Precision : ArmamentKind::Force;
  show();
}

void TechnologyDetailNewView::choose(int mode) {
  mode_ = mode;
  for (int row = 1; row <= 3; ++row) {
    find("CheckBox_" + std::to_string(row)).setOpacity(row == mode ? 255 : 0);
  }
}

void TechnologyDetailNewView::show() {
  showWhole(find<Text>("Text_book_num"), user().amount(AwardType::TechBook), 94);
  showGauges();
  showPrices();
  showSlot();
}

void TechnologyDetailNewView::showGauges() {
  const ArmamentState& state = armamentOf(user().player(), kind_);
  const ArmamentLevel& level = levelOf(tables(), kind_, state.level);
  for (size_t i = 0; i < std::size(kGauges); ++i) {
    const std::string gauge = kGauges[i];
    const AttributeType type = attributesOf(kind_)[i];
    const int64_t change = state.change[i];
    find<Text>("Text_" + gauge)
        .setText((type == AttributeType::Hp ? "生命值" : nameOf(type)) + std::string(":"));
    find<Text>("Text_" + gauge + "_num")
        .setText(amountText(type, state.values[i]) + "/" + amountText(type, level.cap[i]));
    auto& text = find<Text>("Text_" + gauge + "_add");
    text.setText((change < 0 ? "-" : "+") + amountText(type, std::abs(change)));
    text.setTextColor(change < 0 ? kFall : kRise);
    text.setVisible(change != 0);
    auto& arrow = find<ImageView>("Img_" + gauge);
    arrow.setPicture(std::string(kFolder) + (change < 0 ? "jianshao.png" : "zengjia.png"));
    arrow.setVisible(change != 0);
  }
  find<Button>("Button_replace").setBright(!whyNotReplace(state));
  const auto no = whyNotArm(tables(), user().player(), kind_, mode_, count_, user().now());
  find<Button>("Button_go").setBright(no != featureClosed && no != armamentComplete);
  setRedDot(find("Button_replace"), isForTheBetter(state));
}

void TechnologyDetailNewView::showPrices() {
  const ArmamentPrice& price = priceOf(tables(), kind_, armamentOf(user().player(), kind_).level);
  const auto write = [&](const char* node, int mode, size_t index) {
    const AwardEntry part = armingPrice(price, mode, count_).at(index);
    auto& text = find<Text>(node);
    text.setMaxWidth(84);
    text.setText(std::to_string(part.num));
    text.setTextColor(user().amount(part.type) >= part.num ? kEnough : kShort);
  };
  write("Text_c_book_1", 1, 0);
  write("Text_c_book_2", 2, 0);
  write("Text_c_silver_2", 2, 1);
  write("Text_c_book_3", 3, 0);
  write("Text_c_diamond_3", 3, 1);
  find<Text>("Text_select").setText(countText(count_));
}

void TechnologyDetailNewView::showSlot() {
  const int slot = user().get<Armaments>().slot;
  find<Text>("Text_zhenwei").setText("（" + std::to_string(slot) + "）");
  find<Text>("Text_zhenwei2").setText(std::to_string(slot));
  const TankId tank = user().get<Garage>().formation.at(size_t(slot) - 1);
  find("Img_tank").setVisible(tank != TankId{});
  if (tank == TankId{}) return;
  auto& picture = find<ImageView>("Img_tank");
  picture.setPicture(tankPicture(tank));
  picture.setSize({516, 344});  // higher than the designed one, as all tanks' pictures are
}

void TechnologyDetailNewView::place(int slot) {
  find("Image_3").setVisible(false);
  requests().order("armament.place", {{"slot", slot}});
}

void TechnologyDetailNewView::arm() {
  if (request_) return;
  const Player& player = user().player();
  const int needed = priceOf(tables(), kind_, armamentOf(player, kind_).level).commanderLevel;
  if (user().commander().level < needed) {
    return toast("指挥官达到" + std::to_string(needed) + "级后可继续武装");
  }
  request_ = requests().send("armament.arm", {{"kind", kind_}, {"mode", mode_}, {"count", count_}},
                             [this, count = count_](const Reply& reply) {
                               const auto& state = armamentOf(user().player(), kind_);
                               if (whyNotReplace(state)) toast("本次武装没有变化");
                               const int made = reply.get<int>("count");
                               if (made < count)
                                 toast("第" + std::to_string(made) + "次武装已达上限，其余未消耗");
                             });
}

void TechnologyDetailNewView::replace() {
  if (request_) return;
  const ArmamentState& state = armamentOf(user().player(), kind_);
  request_ = requests().send("armament.replace", {{"kind", kind_}},
                             [this, level = state.level](const Reply&) {
                               const int now = armamentOf(user().player(), kind_).level;
                               toast(now > level ? "武装升级，属性上限提高" : "替换成功");
                             });
}
