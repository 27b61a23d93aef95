/*
 * Describes the stored form of a level and declares the conversions between it and Level. A file's
 * JSON fills the optional fields through the keys in Notes, and DeserializeLevelFromLevelJson then
 * builds a level from them. The smaller static functions deal with the cell text, down to the
 * extra data of a single cell or shield. SerializeLevelToLevelJson goes the opposite way.
 */
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "board/level/BoardCellMeta.h"
#include "board/level/SpawnRules.h"
#include "engine/data/RecordDescription.h"
#include "guidance/tutorials/TutorialBase.h"

// Level appears here only in pointers, references and return types, so a declaration is enough.
class Level;

enum class BoardCellCompressDirection { Vertical, Horizontal };

// The stored form of a level: short keys, most of which hold a text with its own grammar.
class LevelJson {
 public:
  static constexpr bool RefusesNull = true;
  // Each entry ties a field name to its key in the file. The names must match the fields below,
  // and a changed key no longer finds the values in existing files. LevelInfos::Parse also looks
  // up "me" by itself, so that key has to change in both places.
  static constexpr Engine::Note Notes[] = {{"id", "i", Engine::OmitIfNull},
                                           {"difficulty", "d", Engine::OmitIfNull},
                                           {"boardSize", "s", Engine::OmitIfNull},
                                           {"maxMoveCount", "mo", Engine::OmitIfNull},
                                           {"missions", "mi", Engine::OmitIfNull},
                                           {"defaultPieceWeights", "dW", Engine::OmitIfNull},
                                           {"loseStreakPieceWeights", "lSW", Engine::OmitIfNull},
                                           {"boardCellMetas", "me", Engine::OmitIfNull},
                                           {"extraPieces", "ex", Engine::OmitIfNull},
                                           {"columnRules", "cR", Engine::OmitIfNull},
                                           {"tutorialMetas", "t", Engine::OmitIfNull},
                                           {"canReverseLinkOnTutorial", "tR", Engine::OmitIfNull},
                                           {"nonBoosterAndWinStreakPlaceableCells", "nB", Engine::OmitIfNull},
                                           {"isBoosterPlacingDelayed", "iBPD", Engine::OmitIfNull},
                                           {"excludedRandomsDict", "eR", Engine::OmitIfNull},
                                           {"forcedBoosterMetas", "fbm", Engine::OmitIfNull},
                                           {"forcedWinStreakMetas", "fwm", Engine::OmitIfNull}};

  // LevelInfos refuses a file whose id is missing or differs from the one asked for.
  std::optional<std::string> id;
  std::optional<std::string> difficulty;
  std::optional<std::string> boardSize;
  std::optional<int> maxMoveCount;
  std::optional<std::string> missions;
  std::optional<std::string> defaultPieceWeights;
  std::optional<std::string> loseStreakPieceWeights;
  // When the file holds a drawing, LevelInfos::Parse has already replaced it with "!" and the
  // cells, bottom row first, joined by commas and with -1 for a hole.
  std::optional<std::string> boardCellMetas;
  std::optional<std::string> extraPieces;
  std::optional<std::string> columnRules;
  // A list of real records, as are the two forced lists below, and not a text to be split.
  std::optional<std::vector<std::shared_ptr<TutorialBase::Meta>>> tutorialMetas;
  // Held as a text here, while Level keeps a bool.
  std::optional<std::string> canReverseLinkOnTutorial;
  std::optional<std::string> nonBoosterAndWinStreakPlaceableCells;
  std::optional<std::string> isBoosterPlacingDelayed;
  std::optional<std::string> excludedRandomsDict;
  std::optional<std::vector<PieceTypeLocationMeta>> forcedBoosterMetas;
  std::optional<std::vector<PieceTypeLocationMeta>> forcedWinStreakMetas;

  // An unreadable record throws and builds nothing. The level still needs ResetLevel.
  static std::shared_ptr<Level> DeserializeLevelFromLevelJson(const LevelJson& levelJson);
  static LevelJson SerializeLevelToLevelJson(const Level& level, BoardCellCompressDirection compressDirection);

  // The size is passed in because the text made from a drawing does not mark where rows end: four
  // cells could be a board of 2 by 2 or of 4 by 1.
  static std::vector<std::shared_ptr<BoardCellMeta>> DeserializeBoardCellMeta(std::string_view boardCellMetaString,
                                                                              Vec2Int levelBoardSize);
  static void SplitByComma(std::string_view source, std::vector<std::string>& result);
  // Works on the given cell in place and returns nothing.
  static void DeserializeCellExtra(BoardCellMeta& boardCellMeta, std::string_view cellInfoExtra);
  // The kind is passed separately from the text, and the result comes back as the base type, whose
  // ShieldType() tells which record it is.
  static std::shared_ptr<ShieldExtraBase> GetShieldExtra(ShieldType shieldType, std::string_view shieldExtraInfo);
  static void GetBoardCellMetas(const std::vector<std::shared_ptr<BoardCellMeta>>& boardCellMetas, std::string& text);
  static std::string GenerateMetaString(const BoardCellMeta& boardCellMeta);

  // Boost.Describe knows only the members listed here, so a new field has to be added to this list
  // as well as declared above.
  BOOST_DESCRIBE_CLASS(LevelJson, (),
                       (id, difficulty, boardSize, maxMoveCount, missions, defaultPieceWeights, loseStreakPieceWeights,
                        boardCellMetas, extraPieces, columnRules, tutorialMetas, canReverseLinkOnTutorial,
                        nonBoosterAndWinStreakPlaceableCells, isBoosterPlacingDelayed, excludedRandomsDict,
                        forcedBoosterMetas, forcedWinStreakMetas),
                       (), ())
};
