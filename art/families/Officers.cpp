// People in uniform, put together from the parts in art/svg/officer/.
#include <algorithm>

#include "tool/Family.h"

namespace {

// Parts are drawn in the order in which they are named; coat:red gives the parts' colours.
std::string drawOfficer(const Picture& p) {
  std::string parts;
  Colour coat = colour("olive"), trim = colour("red"), hair = colour("#3a281a"),
         skin = colour("#dba77c"), ground = colour("black");
  bool hasGround = false;
  bool isWhole = false;  // fitted into the picture instead of filling it
  for (const std::string& argument : p.arguments) {
    if (argument == "whole") {
      isWhole = true;
      continue;
    }
    const size_t colon = argument.find(':');
    if (colon == argument.npos) {
      parts += "<g filter='url(#round)'>" + source("svg/officer/" + argument + ".svg") + "</g>";
      continue;
    }
    const std::string what = argument.substr(0, colon);
    (what == "coat"     ? coat
     : what == "trim"   ? trim
     : what == "hair"   ? hair
     : what == "skin"   ? skin
     : what == "ground" ? ground
                        : throw std::runtime_error("an officer has no " + what)) =
        colour(argument.substr(colon + 1));
    hasGround = hasGround || what == "ground";
  }
  const double across = p.width / 240.0, along = p.height / 380.0;
  const double scale = isWhole ? std::min(across, along) : std::max(across, along);
  const double top = std::max(p.height - 380 * scale, -35 * scale);  // a low picture shows the head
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
         svg("<style>.coat{fill:$}.trim{fill:$}.piping{stroke:$}.hair{fill:$}.brow{stroke:$}.skin{"
             "fill:$}</style>",
             coat, trim, trim, hair, shade(hair, -0.3), skin) +
         (hasGround ? svg("<radialGradient id='ground' cx='.3' cy='.2' r='1'><stop "
                          "stop-color='$'/><stop offset='1' stop-color='$'/></radialGradient>"
                          "<rect width='$' height='$' fill='url(#ground)' filter='url(#grain)'/>",
                          shade(ground, 0.25), shade(ground, -0.7), p.width, p.height)
                    : "") +
         svg("<g$><g transform='translate($ $) scale($)'><g filter='url(#grain)'>",
             isWhole ? " mask='url(#bust)'" : "", (p.width - 240 * scale) / 2, top, scale) +
         parts + "</g></g></g>";
}
const Family officer("officer", drawOfficer);

}  // namespace
