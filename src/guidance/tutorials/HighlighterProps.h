#pragma once
#include <utility>
#include <vector>

#include "ui/framework/PanelProperties.h"

// Tells the highlighter panel which board cells to leave bright.
class HighlighterProps : public PanelProperties {
 public:
  explicit HighlighterProps(std::vector<Vec2Int> indices = {}) : indices(std::move(indices)) {}

  std::vector<Vec2Int> indices;  // board locations
};
