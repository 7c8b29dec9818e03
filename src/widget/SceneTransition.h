#pragma once

#include <functional>

// Changes the scene (login, main city, battle, mine) behind two doors that meet in the middle:
// closes all screens and opens the first one of the new scene.
//
//   changeScene([] { openView<MineView>(); });
void changeScene(std::function<void()> open);
