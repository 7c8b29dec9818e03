#include "view/passenger/RecruitDialog.h"

#include "command/AwardCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/template/ListRow.h"

RecruitDialog::RecruitDialog()
    : ListDialog("Resources/passenger/recruit.png",
                 [this](int row) { return rowOf(CrewPool(row + 1)); }) {
  foot();
  showRoom();
  showRows(2);
  changed_ = user().onChange([this] {
    showRoom();
    showRows(2);
  });
}

void RecruitDialog::showRoom() {
  note("银币 " + shortNumber(user().amount(AwardType::Silver)) + "  钻石 " +
       shortNumber(user().amount(AwardType::Diamond)));
  find<Text>("foot/hint")
      .setText("营房 " + std::to_string(user().get<Barracks>().crew.size()) + "/" +
               std::to_string(barracksRoom) + "，多余的乘员可以用来升级其他乘员");
}

std::unique_ptr<Node> RecruitDialog::rowOf(CrewPool pool) {
  const AwardEntry price = crewPrice(pool, 1);
  const bool recruits = pool == CrewPool::Recruits;
  auto item = std::make_unique<ListRow>(ListRow::Content{
      .icon = recruits ? "Resources/passenger/recruits.png" : "Resources/passenger/veterans.png",
      .name = recruits ? "新兵招募" : "王牌招募",
      .line = recruits ? "白色至蓝色乘员，小概率紫色" : "蓝色至橙色乘员，或经验乘员",
      .value = "1次 " + shortNumber(price.num) + lookOf(price).name,
      .detail = "10次 " + shortNumber(crewPrice(pool, 10).num) + lookOf(price).name});
  const auto hasRoom = [pool](int count) {
    return whyNotDrawCrew(tables(), user().player(), pool, count, user().now()) != barracksFull;
  };
  blueButton(*item, "招募1次", [this, pool] {
    recruit(pool, 1);
  }).setEnabled(hasRoom(1), wordsOf(barracksFull));
  redButton(*item, "招募10次", [this, pool] {
    recruit(pool, 10);
  }).setEnabled(hasRoom(10), wordsOf(barracksFull));
  return item;
}

void RecruitDialog::recruit(CrewPool pool, int count) {
  if (request_) return;
  request_ = requests().send("crew.draw", {{"pool", pool}, {"count", count}},
                             [](const Reply& reply) { showAwards(reply.awards()); });
}
