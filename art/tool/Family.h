#pragma once
#include "tool/Picture.h"
#include "tool/Svg.h"

// A kind of picture that is drawn from a line of data. It gives the SVG inside the picture's
// canvas of width x height; the materials of art/style.svg are there for use.
using DrawFamily = std::string (*)(const Picture&);
// A place on it that the game must know, in its canvas: "12 40"; "" if there is none.
using MarkFamily = std::string (*)(const Picture&);

// Families announce themselves: static Family button("button", drawButton);
struct Family {
  Family(const std::string& name, DrawFamily draw, MarkFamily mark = nullptr);
};

// What the picture's family draws, for another family to draw on.
std::string drawn(const Picture& picture);
// The whole SVG document of a picture.
std::string drawing(const Picture& picture);
std::string markOf(const Picture& picture);

// The text of a file under art/.
std::string source(const std::string& path);
// The drawing art/svg/NAME.svg, fitted into a box. Icons are 100 wide and high.
std::string sourceIn(const std::string& name, Box box, double width = 100, double height = 100);
// An icon by its name, modelled or drawn. Some come in colours: chest:blue
std::string iconIn(const std::string& name, Box box);
void setSourceFolder(const std::string& folder);
