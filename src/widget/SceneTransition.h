#pragma once

#include <functional>

// Changes the scene (login, main city, mine) behind two doors that meet in the middle:
// closes all screens and opens the first one of the new scene.
//
//   changeScene([] { openView<MineView>(); });
void changeScene(std::function<void()> open);

// Opens it on a scene that has come over the others or gone from them, such as a battle: it is shut
// at once, since what lies below may already tell how the battle ends.
void revealScene();

// Whether the doors still hide the scene, which should not begin before.
bool sceneIsHidden();
