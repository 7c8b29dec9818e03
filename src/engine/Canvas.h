#pragma once

#include <memory>

#include "engine/Fonts.h"
#include "engine/Geometry.h"

struct Picture;
struct SDL_Renderer;

// Draws pictures, letters and plain rectangles. Neighbours that share an image are sent to the
// renderer in one call. Without a renderer only that last step is missing, which serves benchmarks.
class Canvas {
 public:
  explicit Canvas(SDL_Renderer* renderer);
  ~Canvas();

  // Everything is drawn between begin() and end(). `scale`: pixels per unit.
  void begin(Size pixels, float scale);
  void end();

  // `part` in the picture's own units, y from its top; `box` in the node's space. Parts that lie
  // side by side are `joined`: their edges meet on whole pixels and leave no seam.
  void picture(const Picture& picture, Rect part, Rect box, const Transform& transform, Color tint,
               bool joined = false);
  void fill(Rect box, const Transform& transform, Color color);
  // Whether what follows lights up what lies under it instead of covering it.
  void setShining(bool isShining);

  // A letter whose pen stands at `pen` on the baseline.
  void letter(FontFace face, float size, int outline, char32_t letter, Vec2 pen,
              const Transform& transform, Color color);

  // Clips what follows to the box. Returns false if none of the box is visible: then don't call
  // popClip().
  bool pushClip(const Transform& transform, Size size);
  void popClip();

  // Frees textures that the last frame didn't use, the least recently used first, until at most
  // `keptBytes` are taken.
  void forgetUnshown(size_t keptBytes);

  int drawCalls() const;  // in the last frame

 private:
  struct Renderer;
  std::unique_ptr<Renderer> to_;
};
