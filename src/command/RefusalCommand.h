#pragma once

#include <functional>
#include <optional>
#include <string>

#include "rules/AwardEntry.h"
#include "rules/ModuleType.h"
#include "rules/Refusal.h"

// Tells the player why the server refused a request: in a toast, or with the way out if something
// has run short.
void showRefusal(Refusal code);
// The words alone, for a button that is disabled because of it. None without a refusal.
std::string wordsOf(std::optional<Refusal> code);

// Asks whether to pay a price that is large for the player. The server finds those
// (rules/Expense.h). What may fail has a chance below 1000.
void askToPay(const AwardList& price, int chance, std::function<void()> pay);

// What to offer a player who is short of something, in place of a message. Each screen that sells
// or explains a resource defines one in its own file:
//
//   const WayOut moreEnergy{shortOf(AwardType::Energy), [] { openView<BuyOrUseDialog>(); }};
class WayOut {
 public:
  using Open = void (*)();
  WayOut(Refusal shortage, Open open);
};

// The same where another feature brings what is missing: `how` is a sentence on that. As long as it
// is closed the player is told when it opens. `go` leads to a part of it.
void offerSource(AwardType missing, ModuleType source, const std::string& how,
                 std::function<void()> go = {});
