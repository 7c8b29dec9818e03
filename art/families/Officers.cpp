// People in uniform, put together from parts: coat man beard peaked_cap.
#include <algorithm>
#include <stdexcept>

#include "model/People.h"
#include "model/Scene.h"

namespace {

constexpr double kWidth = 240, kHeight = 380;  // of a whole bust

// coat:red gives a part's colour, other words name parts.
Scene buildPerson(const Words& words) {
  PersonColours colours{colour("olive"), colour("red"), colour("#3a281a"), colour("#dba77c")};
  Words parts;
  for (const std::string& word : words) {
    const size_t colon = word.find(':');
    if (colon == word.npos) {
      parts.push_back(word);
      continue;
    }
    const std::string what = word.substr(0, colon);
    (what == "coat"   ? colours.coat
     : what == "trim" ? colours.trim
     : what == "hair" ? colours.hair
     : what == "skin" ? colours.skin
                      : throw std::runtime_error("an officer has no " + what)) =
        colour(word.substr(colon + 1));
  }
  Scene scene;
  scene.model = person(parts, colours);
  scene.camera = {{0, -1.02f, 0}, 74, 2, 13, 4.5f};
  Setting& s = scene.setting;
  s.sun = {2.3f, 1.9f, 1.4f};
  s.sunFrom = {-0.75f, 0.6f, 0.75f};
  s.skyLight = {0.3f, 0.33f, 0.4f};
  s.groundLight = {0.3f, 0.2f, 0.15f};
  s.lamps.push_back({{3.2f, 1.4f, -1.6f}, {1.5f, 1.8f, 2.3f}, 7});  // a cool rim
  s.exposure = 0.62f;
  return scene;
}
const SceneKind bust("person", buildPerson);

std::string drawOfficer(const Picture& p) {
  std::string call = "person";
  Colour ground = colour("black");
  bool hasGround = false;
  bool isWhole = false;  // fitted into the picture instead of filling it
  for (const std::string& argument : p.arguments)
    if (argument == "whole") {
      isWhole = true;
    } else if (argument.starts_with("ground:")) {
      ground = colour(argument.substr(7));
      hasGround = true;
    } else {
      call += " " + argument;
    }
  const double across = p.width / kWidth, along = p.height / kHeight;
  const double scale = isWhole ? std::min(across, along) : std::max(across, along);
  const double top =
      std::max(p.height - kHeight * scale, -35 * scale);  // a low picture shows the head
  // A bust that stands free fades out below.
  const std::string fade =
      isWhole
          ? svg("<linearGradient id='below' gradientUnits='userSpaceOnUse' x1='0' y1='$' x2='0' "
                "y2='$'><stop stop-color='#fff'/><stop offset='1' stop-color='#000'/>"
                "</linearGradient><mask id='bust' maskUnits='userSpaceOnUse' x='0' y='0' width='$' "
                "height='$'><rect width='$' height='$' fill='url(#below)'/></mask>",
                p.height * 0.8, p.height * 0.99, p.width, p.height, p.width, p.height)
          : "";
  return fade +
         (hasGround ? svg("<radialGradient id='ground' cx='.3' cy='.2' r='1'><stop "
                          "stop-color='$'/><stop offset='1' stop-color='$'/></radialGradient>"
                          "<rect width='$' height='$' fill='url(#ground)' filter='url(#grain)'/>",
                          shade(ground, 0.25), shade(ground, -0.7), p.width, p.height)
                    : "") +
         svg("<g$>", isWhole ? " mask='url(#bust)'" : "") +
         modelled(call, {(p.width - kWidth * scale) / 2, top, kWidth * scale, kHeight * scale}) +
         "</g>";
}
const Family officer("officer", drawOfficer);

}  // namespace
