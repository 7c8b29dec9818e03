#pragma once

#include <map>
#include <string>

#include "engine/Button.h"
#include "rules/modes/Trials.h"
#include "service/Requests.h"
#include "view/template/RoadView.h"

// What the soul road and the lone hero have in common: a ladder of stages, its daily award and the
// way to the next war soul.
class TrialsView : public RoadView {
 protected:
  // Their pictures lie in a folder of their own; `requests` is the first part of their requests'
  // names.
  struct Mode {
    std::string pictures, requests, monsters;
    const Table<SideStage>& stages;
    const AttemptTerms& terms;
  };
  TrialsView(Mode mode, const Trials& (*trials)());

  void showChosen() override;
  virtual TankPlaces team() const = 0;
  virtual void challenge(int stage) = 0;
  virtual void show();  // derived classes call it at the end of their constructor
  // Chooses the next stage, unless an earlier one is all that can be won yet.
  void offerStage();
  void send(Requests::Arguments arguments);

 private:
  RoadCard::Content contentOf(int card);
  Formation enemiesOf(const SideStage& stage) const;
  void muster();  // the team as it is now
  Color colorOf(const SideStage& stage);

  Mode mode_;
  const Trials& (*trials_)();
  int shown_ = -1;  // number of cleared stages on display
  TankPlaces team_{};
  Formation own_;
  int64_t ownPower_ = 0;
  std::map<int, Color> colors_;  // of the stages against this team: it takes many fights to tell
  Button& challenge_;
  PendingReply request_;
  Subscription changed_;
};
