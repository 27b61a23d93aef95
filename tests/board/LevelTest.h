#pragma once
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "engine/assets/Templates.h"
#include "support/GameTest.h"

// A fixture that loads the game's metas and levels.
class LevelTest : public GameTest {
 protected:
  LevelTest() {
    Engine::Templates::Find("board/Levels")->Copy();
    World->Step(0.1f);
  }

  LevelManager& Levels() { return *LevelManager::Instance(); }

  // A board of two columns and two rows.
  static LevelJson Small(const std::string& cells = "4/X") {
    LevelJson json;
    json.id = "T1";
    json.boardSize = "2,2";
    json.maxMoveCount = 20;
    json.boardCellMetas = cells;
    json.defaultPieceWeights = "G:10,B:10,R:10";
    json.columnRules = "1,1";
    return json;
  }

  // Makes it the level that is being played.
  Ref<Level> Play(const LevelJson& json) {
    return Levels().GetLevelWithTestTxt(LevelJson::DeserializeLevelFromLevelJson(json));
  }
};
