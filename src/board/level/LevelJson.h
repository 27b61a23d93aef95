#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "board/level/BoardCellMeta.h"
#include "board/level/SpawnRules.h"
#include "guidance/tutorials/TutorialBase.h"

class Level;

enum class BoardCellCompressDirection { Vertical, Horizontal };

// A level as it is stored: short keys, most of them texts with a grammar of their own.
class LevelJson {
 public:
  std::optional<std::string> id;
  std::optional<std::string> difficulty;
  std::optional<std::string> boardSize;
  std::optional<int> maxMoveCount;
  std::optional<std::string> missions;
  std::optional<std::string> defaultPieceWeights;
  std::optional<std::string> loseStreakPieceWeights;
  std::optional<std::string> boardCellMetas;
  std::optional<std::string> extraPieces;
  std::optional<std::string> columnRules;
  std::vector<std::shared_ptr<TutorialBase::Meta>> tutorialMetas;
  std::optional<std::string> canReverseLinkOnTutorial;
  std::optional<std::string> nonBoosterAndWinStreakPlaceableCells;
  std::optional<std::string> isBoosterPlacingDelayed;
  std::optional<std::string> excludedRandomsDict;
  std::vector<PieceTypeLocationMeta> forcedBoosterMetas;
  std::vector<PieceTypeLocationMeta> forcedWinStreakMetas;

  // An unreadable record throws and builds nothing. The level still needs ResetLevel.
  static std::shared_ptr<Level> DeserializeLevelFromLevelJson(const LevelJson& levelJson);
  static LevelJson SerializeLevelToLevelJson(const Level& level, BoardCellCompressDirection compressDirection);

  static std::vector<std::shared_ptr<BoardCellMeta>> DeserializeBoardCellMeta(std::string_view boardCellMetaString,
                                                                              Vec2Int levelBoardSize);
  static void SplitByComma(std::string_view source, std::vector<std::string>& result);
  static void DeserializeCellExtra(BoardCellMeta& boardCellMeta, std::string_view cellInfoExtra);
  static std::shared_ptr<ShieldExtraBase> GetShieldExtra(ShieldType shieldType, std::string_view shieldExtraInfo);
  static void GetBoardCellMetas(const std::vector<std::shared_ptr<BoardCellMeta>>& boardCellMetas, std::string& text);
  static std::string GenerateMetaString(const BoardCellMeta& boardCellMeta);
};
