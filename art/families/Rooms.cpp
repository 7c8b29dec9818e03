// Rooms of the command post, each from a line of art/places.txt that begins with "room".
#include <cmath>

#include "model/Props.h"
#include "model/Scene.h"
#include "model/Things.h"

namespace {

// A table under a lamp with things on it, a wall with a map behind: room day|night THING...
Scene buildRoom(const Words& words) {
    Scene scene;
    Model& m = scene.model;
    const bool isNight = words.at(0) == "night", isTop = words.size() > 1 && words[1] == "top";
    Material floor = pattern(Pattern::Planks, {98, 70, 46}, {78, 56, 38}, {}, 0.9f);
    Material table = pattern(Pattern::Planks, {146, 98, 58}, {124, 82, 48}, {}, 0.8f);
    table.shine = 0.35f;
    m.use(table);
    m.box({0, -0.15f, 0}, {isTop ? 30.f : 13.f, 0.3f, isTop ? 20.f : 7.f});
    if (!isTop) {
        m.use(floor);
        m.quad({-30, -5, 16}, {30, -5, 16}, {30, -5, -9}, {-30, -5, -9});
        m.use(pattern(Pattern::Planks, {112, 106, 78}, {98, 92, 68}, {}, 1.7f));
        m.quad({-30, -5, -8}, {30, -5, -8}, {30, 14, -8}, {-30, 14, -8});
        m.use(paint({88, 62, 40}, 0.2f));
        m.box({0, 4.2f, -7.9f}, {11, 6.6f, 0.3f});
        m.use(pattern(Pattern::Ground, {206, 188, 138}, {142, 156, 98}, {112, 142, 150}, 3.4f));  // the wall map
        m.box({0, 4.2f, -7.75f}, {10.4f, 6, 0.2f});
        m.use(paint({190, 40, 28}, 0.2f));
        for (int i = 0; i < 9; ++i) {
            m.place({-3.6f + i * 0.8f, 3.6f + 1.1f * std::sin(i * 0.9f), -7.6f}, 0, 1, 40 * std::cos(i * 0.9f));
            m.box({}, {0.6f, 0.12f, 0.05f});
        }
        m.place({});
        for (const float x : {-9.5f, 9.5f}) {  // shelves with files
            m.use(table);
            m.box({x, 1.5f, -7.3f}, {5, 13, 1.2f});
            for (int row = 0; row < 4; ++row)
                for (int i = 0; i < 9; ++i) {
                    const Colour backs[] = {{120, 48, 36}, {62, 78, 60}, {52, 70, 92}, {150, 118, 66}};
                    m.use(paint(backs[int(random(i + int(x), row) * 3.99f)], 0.2f));
                    const float high = 1.6f + 0.6f * random(i, row + 9);
                    m.box({x - 2 + i * 0.5f, -1.6f + row * 2.9f + high / 2, -6.8f}, {0.42f, high, 0.8f});
                }
        }
    }
    // The map on the table, then the things around its middle.
    m.use(pattern(Pattern::Ground, {214, 196, 146}, {152, 164, 106}, {122, 148, 150}, isTop ? 5.f : 1.8f));
    m.box({0, 0.02f, isTop ? 0.f : 0.5f}, {isTop ? 24.f : 7.5f, 0.05f, isTop ? 14.f : 4.4f});
    const float places[][2] = {{-3.9f, -1}, {3.7f, -0.8f}, {-1.4f, 1}, {1.6f, 1.2f}, {0, -1.4f}, {-4.8f, 1.6f}, {4.9f, 1.5f}};
    size_t next = 0;
    for (size_t i = isTop ? 2 : 1; i < words.size() && next < std::size(places); ++i) {
        Thing object = thing(words[i], colour("brass"));
        const float size = object.isFlat ? 1.1f : 1.35f, spread = isTop ? 2.3f : 1;
        const Vector p{places[next][0] * spread, 0.05f, places[next][1] * spread * (isTop ? 1.6f : 1)};
        m.join(object.model, p, 30 * (random(int(i), 3) - 0.5f), size);
        if (words[i] == "lamp") scene.setting.lamps.push_back({p + Vector{0, 1, 0.5f}, light({255, 190, 108}) * 4, 9});
        ++next;
    }
    Setting& s = scene.setting;
    s.sun = isNight ? Vector{0.3f, 0.34f, 0.46f} : Vector{1.5f, 1.2f, 0.8f};
    s.sunFrom = {-0.7f, 0.8f, 0.6f};
    s.skyLight = isNight ? Vector{0.2f, 0.21f, 0.27f} : Vector{0.4f, 0.4f, 0.42f};
    s.groundLight = {0.2f, 0.15f, 0.1f};
    s.lamps.push_back({{0, 6, 2}, light({255, 196, 120}) * (isNight ? 2.6f : 1.2f), 15});
    s.exposure = 1.1f;
    s.brush = 1;
    scene.camera = isTop ? Camera{{0, 0, 0}, 90, 62, 30, 24} : Camera{{0, 1.6f, 0}, 90, 17, 14, 13.5f};
    return scene;
}
const SceneKind room("room", buildRoom);

}  // namespace
