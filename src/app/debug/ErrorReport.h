#pragma once
#include <optional>
#include <vector>

#include "board/grid/BoardCell.h"
#include "foundation/enums/GameTypes.h"

// Writes down what was left to chance in a level, so that the level can be played again as it was.
class ErrorReport {
 public:
  template <class T>
  using OnePerShuffle = std::vector<std::vector<T>>;
  enum class LinkMethod { LinkDown, LinkStay, LinkUp };
  struct LinkFrame {
    float time;  // seconds since the level was built
    LinkMethod methodType;
    std::optional<int> x, y;
  };
  enum class SuperPowerMethod { Selected, Deselected };
  struct SuperPowerFrame {
    float time;
    SuperPowerMethod methodType;
    std::optional<SuperPowerType> superPowerType;
  };
  struct PieceChange {
    int x, y;
    PieceType specialPieceId;
  };
  struct PropellerChangeInfo {
    int x, y;
    int linkCount;  // how many links had been finished
  };

  // A replay takes the first entries out.
  struct Json {
    std::vector<LinkFrame> linkFrames;
    std::vector<SuperPowerFrame> superPowerFrames;
    std::vector<PieceType> generatedSpecialPieceIds;
    std::vector<PieceChange> pieceChanges;
    std::vector<PropellerChangeInfo> propellerChangeInfos;
    std::vector<Vec2Int> propellerTargetBoardCells, invaderTargetBoardCells;
    std::vector<int> continueMoveCounts;
    std::optional<int> minSpecialPieceCount;
    OnePerShuffle<Vec2Int> boardCellsSameColorForShuffle;
    OnePerShuffle<PieceType> basicTypesForShuffle;
    OnePerShuffle<Vec2Int> pieceLocationForShuffle;
    OnePerShuffle<Vec2Int> nonCaptBoardCellsShuffle;
  };

  static inline bool IsActiveTest = false;  // a report is being replayed
  static inline Json ErrorReportJson;

  static int GetMinSpecialPieceCount() { return ErrorReportJson.minSpecialPieceCount.value_or(-1); }
  static int TakeGeneratedSpecialPieceId();  // -1 when nothing is replayed
  // The next recorded target, removed from its list. Empty when nothing is replayed or the list has run out; the caller
  // then chooses as usual.
  static std::optional<Vec2Int> TakePropellerTargetBoardCell();
  static std::optional<Vec2Int> TakeInvaderTargetBoardCell();

  // These write only while reporting is switched on.
  static void CreatedLevel();  // begins a new report
  static void AddLinkFrame(float time, LinkMethod methodType, std::optional<Vec2> mouse = {});
  static void AddSuperPowerFrame(float time, SuperPowerMethod methodType, std::optional<SuperPowerType> type = {});
  static void AddPropellerChangeInfo(int x, int y, int linkCount);
  static void AddPropellerTargetBoardCell(int x, int y);
  static void AddInvaderTargetBoardCell(int x, int y);
  static void AddContinue(int extraMoveCount);
  static void AddGeneratedSpecialPieceId(PieceType pieceType);
  static void AddPieceChange(Vec2Int location, PieceType specialPieceId);
  static void AddBoardCellLocationsSameColorForShuffle(const BoardCells& boardCells);
  static void AddBasicPieceTypesForShuffle(const std::vector<PieceType>& pieceTypes);
  static void AddPieceLocationForShuffle(const std::vector<Ref<Piece>>& pieces);
  static void AddNonCaptureBoardCellsShuffle(const BoardCells& boardCells);
};
