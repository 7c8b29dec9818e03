#include "view/legion/mobilize/MobilizeView.h"

#include <algorithm>
#include <utility>

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "rules/Texts.h"
#include "rules/data/Tables.h"
#include "view/Alert.h"
#include "widget/Toast.h"

namespace {

bool answered(const RunningMobilisation& call) {
  return call.members.contains(user().commander().id);
}

bool mayAnswer(const RunningMobilisation& call) {
  return !whyNotAnswer(user().player(), call, user().now());
}

// One that runs keeps the legion from calling for another that isn't better.
bool isOutdone(const Mobilisation& offer) {
  return std::ranges::any_of(legionModel().state().mobilisations, [&](const auto& running) {
    return tables().of<Mobilisation>().at(running.id).quality >= offer.quality;
  });
}

}  // namespace

MobilizeView::MobilizeView()
    : RoadView("Resources/legion/title_mobilize.png", "Resources/legion/call.jpg",
               [this](int card) { return contentOf(calls_[size_t(card)]); }),
      changed_(legionModel().onChange([this] { show(); })) {
  tell({.name = "正在查看动员令"});
  askForOffers();
}

void MobilizeView::askForOffers() {
  const int64_t today = dayOf(user().now());
  if (request_ || std::exchange(day_, today) == today) return;
  request_ = legionModel().ask("mobilise.offer");
}

RoadCard::Content MobilizeView::contentOf(const Call& call) const {
  RoadCard::Content content{
      .picture = "Resources/legion/call_" + std::to_string(call.row->kind) + ".jpg",
      .number = call.row->title,
      .name = std::to_string(call.row->count) + "次",
      .state = isOutdone(*call.row) ? "等现有动员完成" : "可以发布"};
  if (!call.running) return content;
  content.name = std::to_string(call.running->done) + "/" + content.name;
  content.ready = !answered(*call.running);
  content.state = content.ready ? "等待响应" : "已响应";
  content.dot = mayAnswer(*call.running);
  return content;
}

void MobilizeView::show() {
  askForOffers();
  // Others may have called for one meanwhile, which moves the cards.
  const Mobilisation* before = calls_.empty() ? nullptr : calls_[size_t(chosen())].row;
  calls_.clear();
  const auto& rows = tables().of<Mobilisation>();
  for (const RunningMobilisation& running : legionModel().state().mobilisations) {
    calls_.push_back({&rows.at(running.id), &running});
  }
  for (const int offer : membership().offers) calls_.push_back({&rows.at(offer), nullptr});
  const int left = responsesADay - membership().responses.today(user().now());
  line("今日还可响应" + std::to_string(left) + "次");
  const auto same = std::ranges::find(calls_, before, &Call::row);
  const int card = int(same == calls_.end() ? chosen() : same - calls_.begin());
  showCards(int(calls_.size()), std::clamp(card, 0, std::max(0, int(calls_.size()) - 1)));
  if (calls_.empty()) tell({.name = "今日的动员都已发布", .advice = "明天再来看看"});
}

void MobilizeView::showChosen() {
  const auto& [row, running] = calls_[size_t(chosen())];
  const bool calls = !running || running->caller == user().commander().id;
  Telling telling{
      .name = row->description,
      .awards = {{(calls ? 2 : 1) * row->contribution(), AwardType::Contribution, 0},
                 {row->silver + (calls ? row->callerSilver : 0), AwardType::Silver, 1}}};
  if (running) {
    telling.power =
        running->callerName + "发布，" + std::to_string(running->members.size()) + "人响应";
    telling.advice =
        answered(*running)
            ? "响应后已完成" + std::to_string(running->members.at(user().commander().id)) + "次"
            : "全团的行动都会计入，响应者才有奖励";
    auto& join = act("响应", [this, id = row->id] {
      request_ = legionModel().ask("mobilise.join", {{"mobilisation", id}},
                                   [](const Reply&) { toast("已响应动员，一起出力吧"); });
    });
    const auto no = whyNotAnswer(user().player(), *running, user().now());
    join.setEnabled(!no, wordsOf(no));
    setRedDot(join, mayAnswer(*running));
  } else {
    telling.power = "发布需要" + std::to_string(row->price) + "钻石";
    telling.advice = "完成后军团经验+" + std::to_string(row->callerExp);
    auto& call = act("发布", [this, row = row] {
      if (isOutdone(*row)) return notice(clientText(tables(), 52009));
      confirm("花费" + std::to_string(row->price) + "钻石发布动员“" + row->title + "”？",
              [this, id = row->id] {
                request_ = legionModel().ask("mobilise.create", {{"mobilisation", id}});
              });
    });
    call.setBright(!isOutdone(*row));
    setRedDot(call, false);
  }
  tell(telling);
}
