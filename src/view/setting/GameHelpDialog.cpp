#include "view/setting/GameHelpDialog.h"

#include "manager/Game.h"
#include "view/template/ListRow.h"
#include "widget/ViewStack.h"

namespace {
constexpr const char* kTitle = "Resources/setting/help.png";
}

GameHelpDialog::GameHelpDialog()
    : ListDialog(kTitle,
                 [this](int row) {
                   const HelpQuestion& question = help_[tabs().selected()].questions[row];
                   auto item = std::make_unique<ListRow>(ListRow::Content{.name = question.title});
                   blueButton(*item, "查看", [question] { openView<HelpAnswerDialog>(question); });
                   item->closeUp();
                   return item;
                 }),
      help_(gameHelp(tables())) {
  useMaterial(Material::Card);
  std::vector<std::string> titles;
  for (const HelpCategory& category : help_) titles.push_back(category.title);
  ListDialog::tabs(std::move(titles),
                   [this](int tab) { showRows(int(help_[tab].questions.size())); });
}

HelpAnswerDialog::HelpAnswerDialog(HelpQuestion question)
    : ListDialog(kTitle,
                 [this](int row) {
                   const HelpAnswer& answer = question_.answers[row];
                   auto item = std::make_unique<ListRow>(ListRow::Content{
                       .icon = "Resources/help/" + std::to_string(answer.icon) + ".png"});
                   auto& text = item->find<Text>("name");
                   text.setMaxWidth(780);
                   text.setText(answer.text);
                   text.setPosition({text.position().x, 48});
                   return item;
                 }),
      question_(std::move(question)) {
  note(question_.title);
  useMaterial(Material::Card);
  showRows(int(question_.answers.size()));
}
