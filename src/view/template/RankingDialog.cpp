#include "view/template/RankingDialog.h"

#include <limits>

#include "engine/Text.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "utils/HeadPicture.h"
#include "utils/NumberText.h"
#include "view/common/AwardRow.h"
#include "view/template/ListRow.h"

namespace {

constexpr size_t kMost = 2000;  // most places that the server lists

std::string placesOf(const RankBandAward& band) {
  const std::string first = std::to_string(band.first);
  if (band.last == band.first) return "第" + first + "名";
  if (band.last == std::numeric_limits<int64_t>::max()) return "第" + first + "名以后";
  return "第" + first + "-" + std::to_string(band.last) + "名";
}

}  // namespace

RankingRow::RankingRow(const RankRow& row, const AwardList& awards, bool own)
    : BaseItem("view/template/RankingRow") {
  find("chosen").setVisible(own);
  find("medal").setVisible(row.place >= 1 && row.place <= 3);
  auto& place = find<Text>("place");
  place.setMaxWidth(84);
  if (find("medal").visible()) type::onPicture(place);
  place.setText(row.place > 0 ? std::to_string(row.place) : "未上榜");
  find("icon").setVisible(row.head > 0);
  if (row.head > 0) {
    find<ImageView>("icon").setPicture(headPicture(row.head));
  }
  auto& name = find<Text>("name");
  name.setMaxWidth(240);
  name.setText(row.name);
  find<Text>("line").setText(row.level > 0 ? levelLine(row.level, row.district) : "");
  find<Text>("score").setText(row.score > 0 ? shortNumber(row.score) : "");
  showAwardRow(find("awards"), awards, 3);
}

std::string placeText(const std::optional<RankRow>& own) {
  if (!own) return "";
  return own->place > 0 ? "第" + std::to_string(own->place) + "名" : "未上榜";
}

RankingDialog::RankingDialog(Look look)
    : ListDialog(look.title, [this](int row) { return makeRow(size_t(row)); }),
      look_(std::move(look)) {
  note(look_.note);
  if (look_.awards.empty())
    show(0);
  else
    tabs({"排行", "奖励"}, [this](int tab) { show(tab); });
}

std::unique_ptr<Node> RankingDialog::makeRow(size_t row) {
  if (tab_ == 1) {
    const RankBandAward& band = tables().of<RankBandAward>(look_.awards).rows()[row];
    return std::make_unique<ListRow>(
        ListRow::Content{.icon = "", .name = placesOf(band), .awards = band.award});
  }
  // The list asks for its last row: there may be more behind it.
  if (row + 1 == rows_.size() && hasMore_) loading_ = ticker().after(0, [this] { load(); });
  const RankRow& rank = rows_[row];
  auto item = std::make_unique<RankingRow>(
      rank, awardOf(rank.place), rank.player != PlayerId{} && rank.player == user().commander().id);
  if (look_.click && rank.player != PlayerId{}) {
    item->find<ImageView>("ground").onClick([this, rank] { look_.click(rank); });
  }
  return item;
}

void RankingDialog::show(int tab) {
  tab_ = tab;
  if (tab == 1) {
    own(nullptr);
    return showRows(int(tables().of<RankBandAward>(look_.awards).rows().size()));
  }
  showRanks();
  if (rows_.empty()) load();
}

void RankingDialog::showRanks() {
  if (!own_) return showRows(0, "正在查看排名");
  const auto& commander = user().commander();
  RankRow row = *own_;
  if (row.place == 0)
    row = {.name = commander.name, .head = commander.head, .level = commander.level};
  own(std::make_unique<RankingRow>(row, awardOf(row.place), true));
  showRows(int(rows_.size()), "还没有人上榜");
}

AwardList RankingDialog::awardOf(int64_t place) const {
  if (place == 0) return {};
  if (look_.awardOf) return look_.awardOf(place);
  return look_.awards.empty() ? AwardList{} : awardOfPlace(tables(), look_.awards, place);
}

void RankingDialog::load() {
  if (request_) return;
  request_ = requests().send("ranking.list",
                             {{"name", look_.ranking}, {"from", int64_t(rows_.size()) + 1}},
                             [this](const Reply& reply) {
                               const auto more = reply.get<std::vector<RankRow>>("rows");
                               hasMore_ = !more.empty() && rows_.size() + more.size() < kMost;
                               rows_.insert(rows_.end(), more.begin(), more.end());
                               own_ = reply.get<RankRow>("own");
                               if (tab_ == 0) showRanks();
                             });
}
