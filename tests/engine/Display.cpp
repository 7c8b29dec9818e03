#include "engine/Display.h"

#include <SDL.h>
#include <SDL_image.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "engine/Button.h"
#include "engine/Pictures.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "engine/TextField.h"
#include "engine/Ticker.h"
#include "tests/engine/Place.h"
#include "tests/server/TestFolder.h"

namespace {

// A display of one pixel a unit, without a window.
class Shown : public testing::Test {
 protected:
  // What a place of the stage shows.
  Color at(Vec2 place) {
    const auto file = std::filesystem::temp_directory_path() /
                      ("display-test-" + std::to_string(getpid()) + ".png");
    display.savePicture(file);
    SDL_Surface* image = IMG_Load(file.c_str());
    std::filesystem::remove(file);
    SDL_Surface* plain = SDL_ConvertSurfaceFormat(image, SDL_PIXELFORMAT_RGBA32, 0);
    const auto* pixel = static_cast<uint8_t*>(plain->pixels) + (719 - int(place.y)) * plain->pitch +
                        int(place.x) * 4;
    const Color color{pixel[0], pixel[1], pixel[2]};
    SDL_FreeSurface(plain);
    SDL_FreeSurface(image);
    return color;
  }
  void press(SDL_Keycode key, SDL_Keymod with = KMOD_NONE) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym.sym = key;
    event.key.keysym.mod = with;
    SDL_PushEvent(&event);
    display.step(0);
  }

  Display display{{.title = "", .width = 1080, .height = 720, .hidden = true}};
  Node& stage = display.stage();
};

constexpr Color kRed{255, 0, 0}, kBlue{0, 0, 255}, kBlack{0, 0, 0};

TEST_F(Shown, NothingIsDrawnWhileNothingChanges) {
  Panel& panel = place<Panel>(stage, {0, 0, 100, 100});
  Button& button = place<Button>(stage, {0, 0, 100, 100});
  button.setTitle("出售");
  EXPECT_TRUE(display.draw());
  display.step(10);
  panel.setPosition({0, 0});
  EXPECT_FALSE(display.draw());
  panel.setFill(kRed);
  EXPECT_TRUE(display.draw());
}

TEST_F(Shown, ColourAndOpacityMultiplyDownTheTree) {
  Node& group = stage.make<Node>();
  place<Panel>(group, {0, 0, 100, 100}).setFill(Color{200, 200, 200});
  group.setColor({255, 0, 128});
  EXPECT_EQ(at({50, 50}), (Color{200, 0, 100}));
  group.setOpacity(128);
  EXPECT_NEAR(at({50, 50}).r, 100, 1);
}

TEST_F(Shown, ATextThatIsTooWideIsDrawnSmaller) {
  Text& text = stage.make<Text>("国国国国国国国国国国", 20);
  text.setAnchor({0, 0.5f});
  text.setPosition({0, 50});
  text.setMaxWidth(100);
  for (float x = 104; x < 200; x += 3) EXPECT_EQ(at({x, 50}), kBlack) << x;
}

TEST_F(Shown, PicturesComeBackAfterTheDeviceLostThem) {
  Sprite& sprite = stage.make<Sprite>("Resources/common/button/btn_3.png");
  sprite.setPosition({100, 100});
  const Color before = at({100, 100});
  EXPECT_NE(before, kBlack);
  SDL_Event event{};
  event.type = SDL_RENDER_DEVICE_RESET;
  SDL_PushEvent(&event);
  display.step(0);
  EXPECT_EQ(at({100, 100}), before);
}

// Software reckons them in small numbers.
TEST_F(Shown, LargeTurnedOrMirroredPicturesFromTheEndOfAnAtlasKeepTheirColour) {
  const TestFolder folder;
  SDL_Surface* atlas = SDL_CreateRGBSurfaceWithFormat(0, 4096, 4096, 24, SDL_PIXELFORMAT_RGB24);
  const SDL_Rect last{3596, 3596, 500, 500};
  SDL_FillRect(atlas, &last, SDL_MapRGB(atlas->format, 255, 0, 0));
  std::filesystem::create_directory(folder / "Resources");
  IMG_SavePNG(atlas, (folder / "Resources/atlas.png").c_str());
  SDL_FreeSurface(atlas);
  std::ofstream(folder / "Resources/pictures.txt")
      << "test/last.png 500 500 Resources/atlas.png 3596 3596\n";
  pictures().add(folder / "Resources");

  Sprite& sprite = stage.make<Sprite>("test/last.png");
  sprite.setPosition({540, 360});
  for (const bool mirrored : {false, true}) {
    sprite.setFlip(mirrored, false);
    sprite.setRotation(mirrored ? 0 : 3);
    for (float x = 320; x < 780; x += 220) {
      for (float y = 140; y < 600; y += 220)
        EXPECT_EQ(at({x, y}), kRed) << mirrored << ' ' << x << ' ' << y;
    }
  }
}

TEST_F(Shown, NestedClipsHideWhatLiesOutsideAnyOfThem) {
  auto& list = place<ScrollView>(stage, {100, 100, 100, 100});
  list.setInnerSize({100, 300});
  list.setScale(2);
  auto& inner = place<Panel>(list.content(), {50, 250, 100, 50});  // its right half is outside
  inner.setClipping(true);
  place<Panel>(inner, {-100, -100, 500, 500}).setFill(kRed);
  EXPECT_EQ(at({250, 250}), kRed);
  EXPECT_EQ(at({190, 250}), kBlack);  // outside the inner one
  EXPECT_EQ(at({310, 250}), kBlack);  // outside the list
  list.scrollBy({0, 50});
  EXPECT_EQ(at({250, 250}), kBlack);
  place<Panel>(stage, {300, 200, 100, 100}).setFill(kBlue);
  EXPECT_EQ(at({310, 250}), kBlue);  // what comes later isn't clipped
}

TEST_F(Shown, TheStageKeepsItsHeightAndTheScreenShowsMoreAroundIt) {
  struct {
    int width, height;
    float stageWidth;
    Rect screen;
  } cases[] = {
      {1080, 720, 1080, {0, 0, 1080, 720}},
      {2560, 1440, 1280, {0, 0, 1280, 720}},
      {1600, 720, 1280, {-160, 0, 1600, 720}},
      {1440, 1080, 1080, {0, -45, 1080, 810}},
  };
  for (const auto& [width, height, stageWidth, screen] : cases) {
    display.resize(width, height);
    EXPECT_EQ(stage.size(), (Size{stageWidth, 720})) << width << "x" << height;
    EXPECT_EQ(display.screen(), screen) << width << "x" << height;
  }
}

TEST_F(Shown, KeysGoToTheFieldThatHasTheFocusAndElseLeadBack) {
  int back = 0;
  display.onBack = [&] { ++back; };
  auto& field = place<TextField>(stage, {0, 0, 200, 40});
  field.focus();
  field.type("钢铁流");
  press(SDLK_LEFT);
  field.type("洪");
  EXPECT_EQ(field.text(), "钢铁洪流");
  press(SDLK_BACKSPACE);
  press(SDLK_DELETE);
  EXPECT_EQ(field.text(), "钢铁");
  SDL_SetClipboardText("先锋");
  press(SDLK_v, KMOD_CTRL);
  EXPECT_EQ(field.text(), "钢铁先锋");
  press(SDLK_ESCAPE);
  EXPECT_EQ(back, 0);
  press(SDLK_ESCAPE);
  EXPECT_EQ(back, 1);
}

TEST_F(Shown, AllOfAFieldCanBeCopiedOrReplacedButNoPasswordIsCopied) {
  auto& field = place<TextField>(stage, {0, 0, 200, 40});
  field.focus();
  field.type("钢铁");
  SDL_SetClipboardText("先锋");
  press(SDLK_c, KMOD_CTRL);  // nothing is chosen
  press(SDLK_a, KMOD_CTRL);
  press(SDLK_v, KMOD_CTRL);
  EXPECT_EQ(field.text(), "先锋");
  press(SDLK_a, KMOD_CTRL);
  press(SDLK_c, KMOD_CTRL);
  press(SDLK_BACKSPACE);
  EXPECT_EQ(field.text(), "");
  field.type("密码");
  field.setPassword(true);
  press(SDLK_a, KMOD_CTRL);
  press(SDLK_c, KMOD_CTRL);
  press(SDLK_RIGHT);
  press(SDLK_v, KMOD_CTRL);
  EXPECT_EQ(field.text(), "密码先锋");
}

TEST_F(Shown, TabGoesFromFieldToFieldOfTheTopmostScreen) {
  place<TextField>(stage, {0, 300, 200, 40});
  place<Panel>(stage, {0, 0, 1080, 720}).setTouchable(true);
  auto& password = place<TextField>(stage, {0, 100, 200, 40});
  auto& account = place<TextField>(stage, {0, 200, 200, 40});
  place<TextField>(stage, {0, 150, 200, 40}).setVisible(false);
  account.focus();
  press(SDLK_TAB);
  EXPECT_EQ(TextField::focused(), &password);
  press(SDLK_TAB);
  EXPECT_EQ(TextField::focused(), &account);
}

TEST_F(Shown, AFieldThatIsHiddenLosesTheFocus) {
  auto& field = place<TextField>(stage, {0, 0, 200, 40});
  field.focus();
  display.step(0);
  EXPECT_EQ(TextField::focused(), &field);
  field.setVisible(false);
  display.step(0);
  EXPECT_EQ(TextField::focused(), nullptr);
}

}  // namespace
