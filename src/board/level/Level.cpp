#include "board/level/Level.h"

std::string Level::ToString() const { return id; }

void Level::ResetLevel(const std::string& levelId) { id = levelId; }

bool Level::IsPieceInNotCompletedMission(PieceType) const { return false; }
