#pragma once

#include <string>

#include "engine/TextField.h"
#include "model/SettingModel.h"

// What the commander has begun to write and not sent yet, the latest last.
std::vector<BegunText> begunTexts();
void keepText(BegunText text);  // in place of the one with its name
void dropText(const std::string& name);

// What the player types into a field: kept until it is sent, whatever closes its screen, or the
// game, meanwhile.
class Draft {
 public:
  explicit Draft(TextField& field);
  Draft(const Draft&) = delete;
  Draft& operator=(const Draft&) = delete;

  // The field goes on with what was left under this name, or begins with `start`.
  void open(std::string name, std::string start = {});
  // The same, but what stands in the field goes along where nothing was left.
  void takeAlong(std::string name);
  void drop();  // it has been sent, or given up

 private:
  TextField& field_;
  std::string name_, start_;
};
