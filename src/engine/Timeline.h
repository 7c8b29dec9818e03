#pragma once

#include <string_view>
#include <variant>
#include <vector>

#include "engine/Geometry.h"

class Node;

// Key frames that set properties of nodes. Each track holds a single frame, the design's own value.
class Timeline {
 public:
  struct Position {
    Vec2 value;
  };
  struct Scale {
    Vec2 value;
  };
  struct Skew {
    Vec2 value;
  };
  // The path of a known picture.
  struct PictureName {
    std::string_view value;
  };
  struct Track {
    Node* node;
    std::variant<Position, Scale, Skew, PictureName> key;
  };

  void add(Track track) { tracks_.push_back(std::move(track)); }
  const std::vector<Track>& tracks() const { return tracks_; }

  // A timeline without a duration is over as soon as it has set its nodes.
  void play() const;

 private:
  std::vector<Track> tracks_;
};
