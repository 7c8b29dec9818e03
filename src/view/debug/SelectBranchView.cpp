#include "view/debug/SelectBranchView.h"

#include <fstream>

SelectBranchView::SelectBranchView(std::function<void(const std::string&)> chosen)
    : BaseView("view/debug/SelectBranchView") {
  for (int i = 1; i <= 5; ++i) {
    auto& branch = find<Widget>("branch_" + std::to_string(i));
    branch.onClick([this, chosen, name = branch.find<Text>("Text_12_0").text()] {
      close();
      chosen(name);
    });
  }
}

std::map<std::string, std::string> readBranches(const std::filesystem::path& file) {
  std::map<std::string, std::string> branches;
  std::ifstream in(file);
  for (std::string name, address; in >> name >> address;) branches[name] = address;
  return branches;
}
