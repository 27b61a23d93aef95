#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "board/grid/BoardCell.h"
#include "engine/base/Describe.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/GameTypes.h"

class Level;
class LevelJson;

// Records the input, the frame lengths and the random choices of a level, so that the level can be replayed. Choices
// that have no list of their own are reproduced by seeding the random generator, at the start of the level and again
// after each recorded choice.
class ErrorReport {
 public:
  template <class T>
  using OnePerShuffle = std::vector<std::vector<T>>;

  enum class LinkMethod { LinkDown, LinkStay, LinkUp };
  BOOST_DESCRIBE_NESTED_ENUM(LinkMethod, LinkDown, LinkStay, LinkUp)
  struct LinkFrame {
    float time = 0;  // seconds since the level was built
    LinkMethod methodType = {};
    std::optional<int> x, y;
    BoardState boardState = BoardState::UserControl;
    BOOST_DESCRIBE_CLASS(LinkFrame, (), (time, methodType, x, y, boardState), (), ())
  };

  enum class SuperPowerMethod { Selected, Deselected };
  BOOST_DESCRIBE_NESTED_ENUM(SuperPowerMethod, Selected, Deselected)
  struct SuperPowerFrame {
    float time = 0;
    SuperPowerMethod methodType = {};
    std::optional<SuperPowerType> superPowerType;
    BOOST_DESCRIBE_CLASS(SuperPowerFrame, (), (time, methodType, superPowerType), (), ())
  };

  struct PieceChange {
    int x = 0, y = 0;
    PieceType specialPieceId = {};
    BOOST_DESCRIBE_CLASS(PieceChange, (), (x, y, specialPieceId), (), ())
  };
  struct PropellerChangeInfo {
    int x = 0, y = 0;
    int linkCount = 0;  // how many links had been finished
    BOOST_DESCRIBE_CLASS(PropellerChangeInfo, (), (x, y, linkCount), (), ())
  };
  // A booster, a win-streak gift or the reward of a continue.
  struct Booster {
    Vec2Int location;
    PieceType type = {};
    bool isWinStreak = false;
    int linkCount = 0;
    int continueCount = 0;  // how many continues had been bought
    float time = 0;
    BOOST_DESCRIBE_CLASS(Booster, (), (location, type, isWinStreak, linkCount, continueCount, time), (), ())
  };
  struct GeneratedPiece {
    int id = 0, health = 0;
    BOOST_DESCRIBE_CLASS(GeneratedPiece, (), (id, health), (), ())
  };

  // What is needed to build the level again. It holds nothing that identifies the player.
  struct SetUp {
    std::string levelId, levelText;
    int levelSeed = 0, boardSeed = 0;
    int playerLevel = 1, winStreak = 0, loseStreak = 0, moveCount = 0;
    std::vector<Booster> boosters;
    BOOST_DESCRIBE_CLASS(SetUp, (),
                         (levelId, levelText, levelSeed, boardSeed, playerLevel, winStreak, loseStreak, moveCount,
                          boosters),
                         (), ())
  };

  // The record. A replay removes the entries that it has used, except for frames and generated pieces.
  struct Json {
    SetUp setUp;
    Vec2 boardOrigin;  // the screen position of the cell (0, 0), for replaying on another screen
    float cellSize = 0;
    std::vector<float> frameLengths;  // in seconds; which effect comes first can depend on them
    std::vector<LinkFrame> linkFrames;
    std::vector<SuperPowerFrame> superPowerFrames;
    std::vector<PieceType> generatedSpecialPieceIds;
    std::vector<PieceChange> pieceChanges;
    std::vector<PropellerChangeInfo> propellerChangeInfos;
    std::vector<Vec2Int> propellerTargetBoardCells, invaderTargetBoardCells;
    std::vector<int> propellerTargetFollowsPiece;  // 0 or 1 for each propeller target
    std::vector<int> propellerTargetRefusals;      // 0 or 1 for each search for a target
    std::vector<int> continueMoveCounts;
    std::optional<int> minSpecialPieceCount;
    OnePerShuffle<Vec2Int> boardCellsSameColorForShuffle;
    OnePerShuffle<PieceType> basicTypesForShuffle;
    OnePerShuffle<Vec2Int> pieceLocationForShuffle;
    OnePerShuffle<Vec2Int> nonCaptBoardCellsShuffle;
    std::vector<std::vector<GeneratedPiece>> generatedPiecesList;  // by column
    BoardState boardState = BoardState::None;                      // when the file was written
    BOOST_DESCRIBE_CLASS(Json, (),
                         (setUp, boardOrigin, cellSize, frameLengths, linkFrames, superPowerFrames,
                          generatedSpecialPieceIds, pieceChanges, propellerChangeInfos, propellerTargetBoardCells,
                          invaderTargetBoardCells, propellerTargetFollowsPiece, propellerTargetRefusals,
                          continueMoveCounts, minSpecialPieceCount, boardCellsSameColorForShuffle, basicTypesForShuffle,
                          pieceLocationForShuffle, nonCaptBoardCellsShuffle, generatedPiecesList, boardState),
                         (), ())
  };

  static bool IsActiveTest;  // a report is being replayed
  static Json ErrorReportJson;

  static bool IsRecording();

  // Makes the next level that is created a replay of the report. The replay ends when another level is created.
  static void PrepareReplay(Json report);

  // The level manager and the board call these, in this order.
  static std::shared_ptr<Level> TakeReplayedLevel();  // null unless a replay was prepared
  static void BeginLevelCreation(const std::string& levelId, const LevelJson* levelJson);
  static void BeginBoard(Level& level);
  static void CreatedLevel();  // the boosters are placed; the lists of the record start empty
  static void BeginMove(int linkCount);
  static void EndChoice();  // after a recorded choice, whose random draws a replay skips

  // For replays. Each returns -1 or nothing when no report is replayed or its list has run out; the caller then chooses
  // as usual.
  static int GetMinSpecialPieceCount() { return ErrorReportJson.minSpecialPieceCount.value_or(-1); }
  static int TakeGeneratedSpecialPieceId();
  static std::optional<Vec2Int> TakePropellerTargetBoardCell();
  static bool TakePropellerTargetFollowsPiece();  // of the target that was taken last
  static bool TakePropellerTargetRefusal();
  static std::optional<Vec2Int> TakeInvaderTargetBoardCell();
  static std::optional<Vec2Int> TakePropellerChange(int linkCount);  // one that is due after this many links
  static std::optional<int> TakeContinue();
  static std::optional<GeneratedPiece> GetGeneratedPiece(int column, std::size_t index);
  static Vec2 ToCurrentScreen(Vec2 recordedPosition);

  // These do nothing unless IsRecording.
  static void AddFrameLength(float seconds);
  static void AddLinkFrame(float time, LinkMethod methodType, std::optional<Vec2> mouse = {});
  static void AddSuperPowerFrame(float time, SuperPowerMethod methodType, std::optional<SuperPowerType> type = {});
  static void AddPropellerChangeInfo(int x, int y, int linkCount);
  static void AddPropellerTargetBoardCell(int x, int y, bool followsPiece = false);
  static void AddPropellerTargetRefusal(bool isRefused);
  static void AddInvaderTargetBoardCell(int x, int y);
  static void AddContinue(int extraMoveCount);
  static void AddBooster(Vec2Int location, PieceType type, bool isWinStreak);
  static void AddGeneratedPiece(int column, int id, int health);
  static void AddGeneratedSpecialPieceId(PieceType pieceType);
  static void AddPieceChange(Vec2Int location, PieceType specialPieceId);
  static void AddBoardCellLocationsSameColorForShuffle(const BoardCells& boardCells);
  static void AddBasicPieceTypesForShuffle(const std::vector<PieceType>& pieceTypes);
  static void AddPieceLocationForShuffle(const std::vector<Ref<Piece>>& pieces);
  static void AddNonCaptureBoardCellsShuffle(const BoardCells& boardCells);
};
