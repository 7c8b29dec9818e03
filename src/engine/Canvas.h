#pragma once

#include <memory>

#include "engine/Fonts.h"
#include "engine/Geometry.h"

struct Picture;
struct SDL_Renderer;

// Draws pictures, letters and plain rectangles. Neighbours that share an image go to the renderer
// in one call. Without a renderer all but the last step is done, which serves measurements.
class Canvas {
 public:
  explicit Canvas(SDL_Renderer* renderer);
  ~Canvas();

  // Between these two a frame is drawn. `scale` is how many pixels one unit takes.
  void begin(Size pixels, float scale);
  void end();

  // `part` in the picture's own units, y from its top; `box` in the node's space. Parts that lie
  // side by side are `joined`: their edges meet on whole pixels and leave no seam.
  void picture(const Picture& picture, Rect part, Rect box, const Transform& transform, Color tint,
               bool joined = false);
  void fill(Rect box, const Transform& transform, Color color);

  // A letter whose pen stands at `pen` on the baseline.
  void letter(FontFace face, float size, int outline, char32_t letter, Vec2 pen,
              const Transform& transform, Color color);

  // Hides what lies outside the box. False if all of it does: then there is nothing to pop.
  bool pushClip(const Transform& transform, Size size);
  void popClip();

  // Images that the last frame didn't show go, the longest unseen first, until the others take no
  // more than that.
  void forgetUnshown(size_t keptBytes);

  int drawCalls() const;  // of the last frame

 private:
  struct Renderer;
  std::unique_ptr<Renderer> to_;
};
