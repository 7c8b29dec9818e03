// Texts that are pictures.
#include "tool/Family.h"

namespace {

std::string drawWord(const Picture& p) {
    return lettering(p.argument(0), {0, 0, double(p.width), double(p.height)}, colour(p.argument(1, "white")));
}
const Family word("word", drawWord);

// The title of a dialog: gold letters.
std::string drawTitle(const Picture& p) {
    const double h = p.height;
    return lettering(p.argument(0), {2, h * 0.08, p.width - 4.0, h * 0.84}, colour(p.argument(1, "gold")));
}
const Family title("title", drawTitle);

}  // namespace
