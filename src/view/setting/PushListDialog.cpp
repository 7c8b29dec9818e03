#include "view/setting/PushListDialog.h"

#include "manager/Game.h"
#include "model/ReminderModel.h"
#include "view/template/ListRow.h"

PushListDialog::PushListDialog()
    : ListDialog("Resources/setting/push.png", [this](int row) {
        const Reminder& reminder = Reminder::all()[size_t(row)];
        const bool wanted = settings().wants(reminder.key);
        auto item = std::make_unique<ListRow>(ListRow::Content{
            .name = reminder.title,
            .line = reminder.message,
            .detail = wanted ? "已开启" : "已关闭",
            .detailColor = wanted ? ink::kGreen : ink::kQuiet,
        });
        const auto turn = [this, key = reminder.key, wanted] {
          settings().setWanted(key, !wanted);
          list().refresh();
        };
        if (wanted)
          blueButton(*item, "关闭", turn);
        else
          redButton(*item, "开启", turn);
        item->closeUp();
        return item;
      }) {
  foot("只在打开游戏时提醒");
  showRows(int(Reminder::all().size()));
}
