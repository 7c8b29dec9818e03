#pragma once

#include <functional>
#include <string>

#include "rules/legion/Legion.h"
#include "view/template/HubView.h"

// The card that leads to a part of the legion. While the legion's level is too low, or not known
// yet, it is closed and tells when it opens.
HubCard::Content partCard(LegionPart part, const char* picture, std::string state,
                          std::function<void()> open, const char* redDot);

std::string timesLeft(int count);
