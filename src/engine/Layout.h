#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/Button.h"
#include "engine/Node.h"
#include "engine/Timeline.h"

struct LayoutResult {
  std::unique_ptr<Node> root;
  std::shared_ptr<Timeline> animation;
  Size canvas;  // 0 by 0 if the nodes are placed around the origin
};

// Returns the click handler of a button whose design names one, given the name of the layout's
// file, the button and the handler's name.
using HandlerProvider =
    std::function<std::function<void()>(std::string_view, Button&, std::string_view)>;

// Builds a screen from its design, a file below the layout folder ("view/common/Loading"). Each
// call gives a tree of its own; the file is parsed once. Throws LayoutError, naming file and line.
LayoutResult createLayout(std::string_view path, const HandlerProvider& provider = {});

// Completes the texts of all designs, such as by values that only the game knows.
void setLayoutTexts(std::function<std::string(std::string_view text)> complete);

void setLayoutFolder(std::filesystem::path folder);
const std::filesystem::path& layoutFolder();
