#include "view/campaign/ChapterRewardDialog.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/campaign/Campaign.h"
#include "view/common/AwardRow.h"

ChapterRewardDialog::ChapterRewardDialog(ChapterId chapter)
    : BaseDialog("view/campaign/ChapterRewardView"), chapter_(chapter) {
  useFrame(1, "Resources/common/title/zhangjiejiangli.png");
  closeOutside();
  addAwardRow(find("itemList"), {198.5f, -38}, tables().of<Chapter>().at(chapter).award);
  find<Button>("getBtn").onClick(
      [this] { claim_ = claimAward(chapterAwards, static_cast<int>(chapter_)); });
  show();
  changed_ = user().onChange([this] { show(); });
}

void ChapterRewardDialog::show() {
  const auto refusal = whyNotClaim(tables(), user().player(), chapterAwards,
                                   static_cast<int>(chapter_), user().now());
  find("hasGot").setVisible(refusal == awardClaimed);
  find("getBtn").setVisible(refusal != awardClaimed);
  find<Button>("getBtn").setEnabled(!refusal, wordsOf(refusal));
}
