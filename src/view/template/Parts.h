#pragma once

#include <string>
#include <vector>

#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "rules/AwardEntry.h"
#include "rules/battle/Battle.h"
#include "view/style/Type.h"

// What the shared screens have in common.

// Green is an opponent whom the player mostly beats, red one who mostly wins. Power alone misjudges
// classes and skills: the odds come from fights, tried by the server where it alone knows the
// opponent's tanks.
Color colorOfOdds(double odds);
Color colorOfOdds(const Formation& own, const Formation& opponent);

// A line of a list of facts; an empty one is a gap.
struct Fact {
  std::string label, value;
  Color color = ink::kWhite;
};
void showFacts(ScrollView& list, const std::vector<Fact>& facts);

// A price around that node: each part with its coin.
void showPrice(Node& middle, const AwardList& price);

// Makes the picture as large as fits into the place that the layout gives it.
void fitPicture(ImageView& image, std::string_view picture);
// Makes the picture fill its window, which clips it.
void fillPicture(Sprite& sprite, std::string_view picture);
