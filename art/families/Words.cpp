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

// Lines of small print, one below the other.
std::string drawNotice(const Picture& p) {
    const double height = double(p.height) / p.arguments.size();
    std::string out;
    for (size_t i = 0; i < p.arguments.size(); ++i)
        out += svg("<path d='$' fill='#000' stroke='#000' stroke-width='2.4' opacity='.6'/><path d='$' fill='#e9dfc4'/>",
                   outlines(p.arguments[i], {3, i * height + height * 0.16, p.width - 6.0, height * 0.68}),
                   outlines(p.arguments[i], {3, i * height + height * 0.16, p.width - 6.0, height * 0.68}));
    return out;
}
const Family notice("notice", drawNotice);

}  // namespace
