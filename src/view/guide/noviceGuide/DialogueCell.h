#pragma once

#include "view/BaseItem.h"

// A speech bubble with the speaker's name.
class DialogueCell : public BaseItem {
 public:
  DialogueCell();
  void show(const std::string& speaker, const std::string& line);

 private:
  Text& line_;
};
