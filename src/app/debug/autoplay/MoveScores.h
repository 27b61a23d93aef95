#pragma once
#include <array>
#include <utility>
#include <vector>

#include "app/debug/autoplay/Strategies.h"
#include "board/grid/LinkRules.h"

class BoardCell;
class Piece;
enum class DamageType : int;

// Rates the moves on the board as it stands now. One piece that a mission needs scores 1.
class MoveScores {
 public:
  MoveScores();

  // Links must arrive depth first, each after its prefix, because the score of the prefix is reused.
  float OfLink(const Strategies::Move& link);
  // The best way to fire a special piece, and its score.
  std::pair<Strategies::Move, float> BestUseOf(const Piece& special) const;

 private:
  static constexpr int LinkColors = 6;  // the five basic colours and coins

  struct CellScore {
    int Color = -1;                          // of the linkable piece in it
    int Owner = 0;                           // cells that share one hit, such as those of a large box, share an owner
    float Direct = 0;                        // a link or a special piece hits the cell
    std::array<float, LinkColors> Nearby{};  // a link of that colour passes beside it
    std::vector<int> Neighbours;             // those with a nearby score
    bool IsBesideSpecial = false;
  };
  struct Step {
    float Score = 0;
    std::size_t HitCount = 0;
  };

  int IndexOf(Engine::Vec2Int location) const { return location.x * _size.y + location.y; }
  float OfHit(const BoardCell& cell, DamageType type) const;
  float OfArea(Engine::Vec2Int center, int squareRadius, int rowRadius, int columnRadius) const;
  float OfColor(int color) const;

  Engine::Vec2Int _size;
  std::vector<CellScore> _cells;
  std::vector<int> _highestBird;  // by column: the row of the highest bird that has to come down, or -1
  std::vector<Step> _steps;       // one for each cell of the last link
  std::vector<int> _hitOwners;
  BoardUtils::LinkRewards _linkRewards = BoardUtils::GetLinkRewards();
};
