#pragma once

#include <string>

#include "rules/Ids.h"
#include "rules/data/Tables.h"

struct Scene {
  static constexpr const char* table = "scene";
  static constexpr const char* otherTables = "scene/";

  SceneId id{};
  ChapterId chapter{};
  std::string name;
  SceneId previous{};  // must be cleared first; 0 for the first scene
  SceneId next{};      // 0 after the last one
  AwardList award;     // for clearing all its checkpoints

  static Scene read(const Record& record) {
    return {.id = record.id<SceneId>(),
            .chapter = record.integer<ChapterId>("chapter_id"),
            .name = record.text("name"),
            .previous = record.integer<SceneId>("pre_value"),
            .next = record.integer<SceneId>("next_scene_id"),
            .award = record.awards("award")};
  }
};
extern template class Table<Scene>;

// In their order.
inline const Table<Scene>& scenesOf(const Tables& tables, ChapterId chapter) {
  return tables.of<Scene>("scene/scene_" + std::to_string(static_cast<int>(chapter)));
}
