#include "view/fightJapan/ExEnemyCell.h"

#include "engine/Button.h"

ExEnemyCell::ExEnemyCell(const std::string& name, bool beaten, std::function<void()> tapped)
    : BaseItem("view/fightJapan/ExEnemyCell") {
  find("okSign").setVisible(beaten);
  find<Text>("enemyName").setText(name);
  find<Button>("enemyBtn").onClick(std::move(tapped));
}
