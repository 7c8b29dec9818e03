#include "command/AwardCommand.h"

#include <memory>
#include <utility>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Ladder.h"
#include "utils/AwardUtils.h"
#include "view/common/AwardGetDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

void showAwards(const AwardList& awards) {
  AwardList all;
  for (const AwardEntry& award : awards) {
    // Silver that counts once for each level is silver like any other by now.
    const bool isSilver = award.type == AwardType::Silver;
    add(all, {isSilver ? AwardEntry{lookOf(award).count, AwardType::Silver} : award});
  }
  if (!all.empty()) openView<AwardGetDialog>(all);
}

std::function<void()> showAwardsAfter(float seconds, const AwardList& awards,
                                      std::function<void(const AwardList&)> how) {
  const auto show = [owed = std::make_shared<AwardList>(awards), how = std::move(how)] {
    how(std::exchange(*owed, {}));
  };
  Node& waiting = views().notices().make<Node>("awards");
  waiting.keep(ticker().after(seconds, [&waiting, show] {
    show();
    waiting.remove();
  }));
  return show;
}

void toastAwards(const AwardList& awards, bool critical) {
  for (const AwardEntry& award : awards) {
    if (award.type == AwardType::Reputation) {
      toastReputation(award.num);
    } else {
      const AwardLook look = lookOf(award);
      toastGain(look.picture, look.count, critical);
    }
  }
}

PendingReply claimAward(const AnyLadder& ladder, int row, std::function<void()> done) {
  return requests().send("award.claim", {{"ladder", ladder.terms().name}, {"row", row}},
                         [done = std::move(done)](const Reply& reply) {
                           if (done) done();
                           showAwards(reply.awards());
                         });
}
