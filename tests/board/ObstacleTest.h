#pragma once
#include <map>

#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/Obstacle.h"
#include "foundation/signals/BoardSignals.h"
#include "support/BoardTest.h"
#include "support/LevelRows.h"

// A board written in level codes, whose cells a test hits the way the game's effects do.
class ObstacleTest : public BoardTest, public Tracked {
 protected:
  static constexpr DamageType Bomb = DamageType::SpecialPieceBomb;
  using Results = std::vector<bool>;

  ObstacleTest() {
    Build({"X"});
    World->Step(0);  // the level manager starts to count for the missions
    Signals::Get<ItemExploded>().AddListener(this, [this](int itemId, int, DamageType, Vec3) { ++_exploded[itemId]; });
  }

  // The small boards often have no link left, which the shuffle reports.
  void TearDown() override {
    std::erase_if(Errors, [](const std::string& error) { return error.starts_with("Can't shuffle!"); });
    BoardTest::TearDown();
  }

  // The default mission is never completed.
  Level& Start(const std::vector<std::string>& rows, const std::string& missions = "1_C") {
    _exploded.clear();
    return Build(LevelJson::DeserializeLevelFromLevelJson(LevelFromRows(rows, missions)));
  }

  // One turn with one damage id: reserves the cells, hits them, and frees them when all hits have completed.
  void Hit(const std::vector<Vec2Int>& locations, DamageType type = Bomb) {
    const int id = ++Level::DamageID;
    for (const Vec2Int at : locations) At(at.x, at.y).OccupyBoardCell(id);
    Board().Shift();
    const auto onHit = [this, locations, id, open = std::make_shared<std::size_t>(locations.size())](bool isDestroyed) {
      Completions.push_back(isDestroyed);
      if (--*open > 0) return;
      for (const Vec2Int at : locations) At(at.x, at.y).FreeBoardCellForTurn(id);
      Board().Shift();
    };
    for (const Vec2Int at : locations) At(at.x, at.y).Hit(type, id, id, {this, onHit});
  }

  // The same, and waits until the board has settled.
  void Play(const std::vector<Vec2Int>& locations, DamageType type = Bomb) {
    Hit(locations, type);
    EXPECT_TRUE(WaitUntilSettled());
  }

  bool WaitUntilSettled() {
    return World->RunUntil(
        [] { return Board().BoardState != BoardState::Shifting && Board().BoardState != BoardState::Shuffle; }, 60);
  }

  template <class Kind>
  static Kind& ItemAt(int x, int y) {
    return dynamic_cast<Kind&>(*At(x, y).Cell);
  }
  static int IdAt(int x, int y) { return At(x, y).Cell ? At(x, y).Cell->ItemId() : 0; }
  static int HealthAt(int x, int y) { return At(x, y).Cell ? At(x, y).Cell->CurrentHealth : 0; }
  static int MissionCount(int index = 0) { return LevelManager::Instance()->CurrentLevel()->missions.at(index)->count; }
  template <class Type>
  int Exploded(Type type) {
    return _exploded[static_cast<int>(type)];
  }

  Results Completions;  // whether each hit reported its item destroyed

 private:
  std::map<int, int> _exploded;
};
