#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/RecordDescription.h"
#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"
#include "guidance/tutorials/LevelElementTM.h"
#include "guidance/tutorials/TutorialBase.h"

// The steps that a level can ask for, as they stand in its record. (-1, -1) leaves a place to the game.

// A link that has to be drawn just so.
struct ForcedMechanicTM : TutorialBase::Meta {
  static constexpr Engine::Note Notes[] = {{"tutorialCellLocations", "cL"},
                                           {"isDynamicSpecialComboTutorial", "sCT"},
                                           {"isSpecialPieceLink", "sL"},
                                           {"specialPieceId", "sI"},
                                           {"isSpecialPieceComboLink", "sCL"},
                                           {"specialPieceComboId", "sCI"},
                                           {"highlightCellLocations", "hcL", Engine::LeftOut},
                                           {"customTranslationKey", "ctK", Engine::LeftOut},
                                           {"descriptionBubblePosition", "dbP"}};

  std::vector<Vec2Int> tutorialCellLocations;  // in the order of the link
  bool isDynamicSpecialComboTutorial = false;
  bool isSpecialPieceLink = false;  // it makes a special piece, which is then to be tapped
  int specialPieceId = -1;
  bool isSpecialPieceComboLink = false;  // the cells hold two special pieces
  int specialPieceComboId = -1;
  std::optional<std::vector<Vec2Int>> highlightCellLocations;
  std::optional<std::string> customTranslationKey;
  Vec2Int descriptionBubblePosition{-1, -1};
  bool isForced = false;  // never of a record: shown even to players who know it

  BOOST_DESCRIBE_CLASS(ForcedMechanicTM, (),
                       (tutorialCellLocations, isDynamicSpecialComboTutorial, isSpecialPieceLink, specialPieceId,
                        isSpecialPieceComboLink, specialPieceComboId, highlightCellLocations, customTranslationKey,
                        descriptionBubblePosition),
                       (), ())
};

// Fills the propeller and lets it fly.
struct PropellerTM : TutorialBase::Meta {
  bool useDynamicCellPosition = false;  // where the last forced link ended
  Vec2Int cellPosition;
  Vec2Int propellerTargetCellPosition{-1, -1};

  BOOST_DESCRIBE_CLASS(PropellerTM, (), (useDynamicCellPosition, cellPosition, propellerTargetCellPosition), (), ())
};

struct SuperPowerTM : TutorialBase::Meta {
  static constexpr Engine::Note Notes[] = {{"superPowerType", "spt"}};

  SuperPowerType superPowerType = {};
  std::vector<Vec2Int> cellPositions;
  Vec2Int descriptionBubblePosition{-1, -1};

  BOOST_DESCRIBE_CLASS(SuperPowerTM, (), (superPowerType, cellPositions, descriptionBubblePosition), (), ())
};

// Points at the missions.
struct TargetPanelTM : TutorialBase::Meta {
  static constexpr Engine::Note Notes[] = {{"customTranslationKey", "ctK"}};

  std::string customTranslationKey;
  float SkipDelay = 0.66f;

  BOOST_DESCRIBE_CLASS(TargetPanelTM, (), (customTranslationKey), (), ())
};
