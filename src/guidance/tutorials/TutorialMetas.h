#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/RecordDescription.h"
#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"
#include "guidance/tutorials/LevelElementTM.h"
#include "guidance/tutorials/NamedIds.h"
#include "guidance/tutorials/TutorialBase.h"

// The tutorial steps of a level file. The position (-1, -1) lets the game choose.

// A link that the player must draw exactly as listed.
struct ForcedMechanicTM : TutorialBase::Meta {
  static constexpr Engine::Note Notes[] = {{"tutorialCellLocations", "cL"},
                                           {"isDynamicSpecialComboTutorial", "sCT"},
                                           {"isSpecialPieceLink", "sL"},
                                           {"specialPieceId", "sI"},
                                           {"isSpecialPieceComboLink", "sCL"},
                                           {"specialPieceComboId", "sCI"},
                                           {"highlightCellLocations", "hcL", Engine::OmitIfNull},
                                           {"customTranslationKey", "ctK", Engine::OmitIfNull},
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
  bool isForced = false;  // set by code only: also shown to players who know the piece

  static NamedIds GetCellNames();   // the values of specialPieceId
  static NamedIds GetComboNames();  // the values of specialPieceComboId

  BOOST_DESCRIBE_CLASS(ForcedMechanicTM, (),
                       (tutorialCellLocations, isDynamicSpecialComboTutorial, isSpecialPieceLink, specialPieceId,
                        isSpecialPieceComboLink, specialPieceComboId, highlightCellLocations, customTranslationKey,
                        descriptionBubblePosition),
                       (), ())
};

// Has the player fire a special piece that fills the propeller meter.
struct PropellerTM : TutorialBase::Meta {
  bool useDynamicCellPosition = false;  // where the last forced link ended
  Vec2Int cellPosition;
  Vec2Int propellerTargetCellPosition{-1, -1};

  BOOST_DESCRIBE_CLASS(PropellerTM, (), (useDynamicCellPosition, cellPosition, propellerTargetCellPosition), (), ())
};

// Has the player select a super power and use it on one of the listed cells.
struct SuperPowerTM : TutorialBase::Meta {
  static constexpr Engine::Note Notes[] = {{"superPowerType", "spt"}};

  SuperPowerType superPowerType = {};
  std::vector<Vec2Int> cellPositions;
  Vec2Int descriptionBubblePosition{-1, -1};

  BOOST_DESCRIBE_CLASS(SuperPowerTM, (), (superPowerType, cellPositions, descriptionBubblePosition), (), ())
};

// Highlights the mission panel.
struct TargetPanelTM : TutorialBase::Meta {
  static constexpr Engine::Note Notes[] = {{"customTranslationKey", "ctK"}};

  std::string customTranslationKey;
  float SkipDelay = 0.66f;

  BOOST_DESCRIBE_CLASS(TargetPanelTM, (), (customTranslationKey), (), ())
};
