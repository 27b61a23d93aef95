/*
 * Registers one object through which the board reads where the mission items and the move counter
 * stand and how long the current flight still lasts.
 */
#include "board/play/BoardHud.h"
#include "ui/level/hud/MissionPanel.h"
#include "ui/level/hud/MovePanel.h"

namespace {

// Answers the board's questions from the mission and move panels.
const class LevelBoardHud : public BoardHud {
 public:
  LevelBoardHud() { Register(); }

  std::optional<Vec3> MissionPosition(std::size_t index) const override {
    if (index >= MissionPanel::MissionItems.size()) return std::nullopt;
    return MissionPanel::MissionItems[index]->GetTransform().Position();
  }
  // The countdown may end a frame below zero; -0.01 is reported as 0.
  float MissionFlightTimeLeft() const override { return std::max(MissionPanel::CurrentMissionAnimDelayAmount, 0.0f); }
  Vec3 MoveCounterPosition() const override { return MovePanel::GetMoveCountPos(); }
} levelBoardHud;

}  // namespace
