#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "rules/QualityType.h"

class Text;

// The colour in which a thing of that grade is named.
Color colorOf(QualityType quality);

// Shows a text with ColorMarkup; what has no colour of its own keeps that of the node.
void showMarkup(Text& text, std::string_view markup,
                const std::vector<std::string>& parameters = {});
