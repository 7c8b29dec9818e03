#include "view/style/Material.h"

#include <string>

#include "engine/Pictures.h"
#include "engine/Sprite.h"

namespace {

struct SteelPart {
  const char* picture;
  const char* counterpart;
  bool hasSameSize = true;  // and so the same slice
};

constexpr SteelPart kSteelParts[] = {
    {"Resources/common/bg/di01.jpg", ".jpg", false},
    {"Resources/common/frame/kuang01.png", "_frame.png"},
    {"Resources/common/img/c_1.png", "_row.png"},
    {"Resources/common/img/VIP_tqcz_0011.png", "_cell.png"},
    {"Resources/common/img/kuang1.png", "_row.png", false},
};

void dressOne(ImageView& image, const std::string& name) {
  for (const SteelPart& part : kSteelParts) {
    if (image.picture() != &pictures().get(part.picture)) continue;
    image.setPicture("Resources/common/material/" + name + part.counterpart);
    if (!part.hasSameSize) image.setSlice({});
    return;
  }
}

void dressAll(Node& node, const std::string& name) {
  if (auto* image = dynamic_cast<ImageView*>(&node)) dressOne(*image, name);
  for (const auto& child : node.children()) dressAll(*child, name);
}

}  // namespace

void setMaterial(Node& node, Material material) {
  constexpr const char* names[] = {"", "card", "canvas", "wood"};
  if (material != Material::Steel) dressAll(node, names[int(material)]);
}
