#include "debug/Gallery.h"

#include <functional>
#include <map>
#include <stdexcept>

#include "command/AwardCommand.h"
#include "controller/LoginController.h"
#include "debug/Templates.h"
#include "manager/Game.h"
#include "rules/campaign/Checkpoint.h"
#include "utils/TipUtil.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/BuyNumDialog.h"
#include "view/common/BuyOrUseDialog.h"
#include "view/common/DiamondDialog.h"
#include "view/common/EnergyNode.h"
#include "view/common/HelpDialog.h"
#include "view/common/RedDot.h"
#include "view/common/StandardButton.h"
#include "view/common/TankInfoList.h"
#include "view/common/TankItem.h"
#include "view/common/VipNode.h"
#include "view/examine/ShowExamineEquipInfo.h"
#include "view/mine/MineEventDialog.h"
#include "view/monthCard/MainDialog.h"
#include "view/scene/BattleScene.h"
#include "view/scene/MainScene.h"
#include "widget/Attribute.h"
#include "widget/Debugger.h"
#include "widget/ListView.h"
#include "widget/SceneTransition.h"
#include "widget/TabHost.h"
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
  Headed() : BaseView("view/common/Loading") {
    useHeader("Resources/common/title/train_title.png");
  }
};

// What screens put together at run time.
class Widgets : public BaseView {
 public:
  Widgets() : BaseView("view/common/Loading") {
    setName("Widgets");
    place(20, 660).make<EnergyNode>();
    place(220, 650).make<VipNode>(12);
    place(560, 670).make<Attribute>(AttributeType::Attack);
    place(900, 670).make<Attribute>(AttributeType::PenetrationResistance, true);

    place(130, 540).make<TankItem>(TankId{1}, true);
    card("view/common/TankItem2", 20, 290,
         [](Node& card) { showTankItem2(card, TankId{18}, true); });
    card("view/common/TankItem3", 20, 130,
         [](Node& card) { showTankItem3(card, TankId{50}, false, true); });

    const auto& tank = tables().of<TankModel>().at(TankId{18});
    place(260, 590).make<TankInfoList>().show(tank, 35, tank.initial);

    Node& button = place(330, 100).make<StandardButton>(StandardButton::Skin::Blue, "分解", [] {});
    addRedDot(button, "mv_train");
    auto& off = place(500, 100).make<StandardButton>(StandardButton::Skin::Red, "出售", [] {});
    off.setEnabled(false, "暂时不能点击");

    for (const char* text : {"每日任务的内容", "主线任务的内容", "军团任务的内容"}) {
      pages_.add([text] { return std::make_unique<Text>(text, 30); });
    }
    pages_.tabs().makeRow(place(560, 560), TabButton::Width::Medium,
                          {"每日任务", "主线任务", "军团任务"});
    pages_.tabs().select(0);
    sides_.makeColumn(place(560, 300), TabButton::Width::Narrow, {"坦克", "装备"});
    sides_.select(1);
  }

 private:
  Node& place(float x, float y) {
    Node& node = make<Node>();
    node.setPosition({x, y});
    return node;
  }
  void card(const char* layout, float x, float y, void (*show)(Node&)) {
    show(place(x, y).add(createLayout(layout).root));
  }

  TabHost pages_{place(800, 480)};
  TabButtonGroup sides_{[](int) {}};
};

class Rows : public BaseDialog {
 public:
  Rows() : BaseDialog("view/common/HelpDialog") {
    useCloseControl();
    list_.show(500);
  }

 private:
  ListView list_{layout().find<ScrollView>("scrollView"),
                 {.size = {250, 90}, .origin = {125, 45}},
                 [](int row) {
                   return std::make_unique<StandardButton>(
                       StandardButton::Skin::Blue, std::to_string(row + 1),
                       [row] { toast(std::to_string(row + 1)); });
                 }};
};

// The enemies of one checkpoint against those of another.
void fightOf(CheckpointId left, CheckpointId right,
             BattleEnd end = {
                 .awards = {{500, AwardType::Silver, 0}, {20, AwardType::TankExpCard, 0}},
                 .exp = 12}) {
  const auto side = [](CheckpointId id) {
    const Checkpoint& stage = tables().of<Checkpoint>().at(id);
    return FightSide{stage.name, stage.level, 0,
                     formationOf(tables().of<Monster>(), stage.enemies)};
  };
  FightRecord fight{.background = 1, .seed = 7, .attacker = side(left), .defender = side(right)};
  fight.attacker.name = "钢铁洪流指挥官";
  fight.attacker.head = 2;
  openView<BattleScene>(fight, std::move(end));
}

const std::map<std::string, std::function<void()>>& gallery() {
  static const std::map<std::string, std::function<void()>> all{
      {"city", [] { goHome(); }},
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
      {"text-gain", [] { toastPoints("战车经验", 1200, true); }},
      {"reputation", [] { toastReputation(12345); }},
      {"medals", [] { toastMedals(3, "Resources/common/icon/coin/1.png", 200); }},
      {"awards",
       [] {
         showAwards({{200, AwardType::Diamond, 0},
                     {12500, AwardType::Silver, 0},
                     {1, AwardType::Tank, 18},
                     {5, AwardType::Item, 10},
                     {1, AwardType::Equip, 1},
                     {3, AwardType::EquipFragment, 7},
                     {1, AwardType::Crew, 12},
                     {2, AwardType::HpAlloy, 4}});
       }},
      {"one-award",
       [] {
         showAwards({{30, AwardType::OrangeIron, 0}});
       }},
      {"many-awards",
       [] {
         AwardList all;
         for (int item : {1, 3, 4, 5, 6, 7, 8, 9, 10, 14, 15, 16, 18, 19, 20, 21, 22, 23}) {
           all.push_back({item, AwardType::Item, item});
         }
         for (int part : {34, 42}) all.push_back({1, AwardType::EquipFragment, part});
         showAwards(all);
       }},
      {"help", [] { openHelp(20); }},
      {"login-ended", [] { endLogin(true); }},
      {"month-cards", [] { openView<MonthCardDialog>(); }},
      {"energy", [] { openView<BuyOrUseDialog>(); }},
      {"mine-event",
       [] {
         openView<MineEventDialog>(9, AwardList{{1, AwardType::Item, 4}}, true);
       }},
      {"diamonds", [] { openView<DiamondDialog>(); }},
      {"attempts", [] { openView<BuyNumDialog>(20, "5次挑战次数", [] { toast("购买成功"); }); }},
      {"many-attempts",
       [] { openView<BuyNumDialog>(1200, "10次精英关卡挑战次数", [] { toast("购买成功"); }); }},
      {"debugger", [] { openView<Debugger>().show("第一行\n第二行"); }},
      {"curtain", [] { changeScene([] { openView<Headed>(); }); }},
      {"widgets", [] { openView<Widgets>(); }},
      {"list", [] { openView<Rows>(); }},
      {"header", [] { openView<Headed>(); }},
      {"battle-won", [] { fightOf(CheckpointId{300}, CheckpointId{296}); }},
      {"battle-lost", [] { fightOf(CheckpointId{20}, CheckpointId{60}); }},
      {"battle-boss",
       [] {
         fightOf(CheckpointId{300}, CheckpointId{296},
                 {.awards = {{500, AwardType::Silver, 0}},
                  .lines = {"造成伤害 862万", "当前排名 第12名"}});
       }},
      {"frame-1", [] { openView<Framed>(1); }},
      {"frame-2", [] { openView<Framed>(2); }},
      {"frame-3", [] { openView<Framed>(3); }},
      {"frame-4", [] { openView<Framed>(4); }},
      {"frame-5", [] { openView<Framed>(5); }},
      {"frame-6", [] { openView<Framed>(6); }},
      {"item-tip",
       [] {
         openTip({1, AwardType::Item, 27});
       }},
      {"tank-tip",
       [] {
         openTip({1, AwardType::Tank, 1});
       }},
      {"examined-equip",
       [] {
         openView<ShowExamineEquipInfo>(OwnedEquip{.kind = EquipId{49}}, std::vector<OwnedEquip>{});
       }},
      {"equip-tip",
       [] {
         openTip({1, AwardType::Equip, 50});
       }},
      {"crew-tip",
       [] {
         openTip({1, AwardType::Crew, 32});
       }},
  };
  return all;
}

}  // namespace

void openFromGallery(const std::string& name) {
  std::string names;
  for (const auto* all : {&gallery(), &templateSamples()}) {
    const auto entry = all->find(name);
    if (entry != all->end()) return entry->second();
    for (const auto& [known, open] : *all) names += " " + known;
  }
  throw std::runtime_error("the gallery has no " + name + ", but" + names);
}
