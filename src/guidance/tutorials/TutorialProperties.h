#pragma once
#include <optional>
#include <string>
#include <vector>

#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"
#include "ui/framework/WindowProperties.h"

// The properties that the tutorial kinds build for their popups.

using CellLocations = std::vector<Vec2Int>;
inline constexpr Vec2Int AutomaticPosition{-1, -1};

// A scripted link and its sentence.
class ForcedProperties : public WindowProperties {
 public:
  CellLocations Locations;                          // in link order
  std::optional<CellLocations> HighlightLocations;  // lit besides the link
  std::string Description;                          // shown when the key has no translation
  std::string TranslationKey;
  Vec2Int DescriptionBubblePosition = AutomaticPosition;
};

// A scripted link or tap.
class ForcedMechanicProperties : public ForcedProperties {
 public:
  bool ShowSingleTapWidget = false;  // a tapping hand on the first location replaces the moving one
};

// One of the three steps of the propeller tutorial.
class PropellerTutorialProps : public ForcedProperties {
 public:
  int tutorialStep = 1;
  Vec2Int firstStepCellLocation;
  Vec2Int propellerTargetCellPosition = AutomaticPosition;
};

// The sentence about a new board element. The first three fields come from an asset.
class LevelElementProperties : public WindowProperties {
 public:
  std::string Description;
  bool ShouldMaskElement = false;
  std::string TranslationKey;
  int ElementId = 0;
  CellLocations ElementLocations;  // the text box stays clear of these

  float GetAutoCloseDuration() const { return _autoCloseDuration; }  // 0 or less: never
  void SetAutoCloseDuration(float seconds) { _autoCloseDuration = seconds; }
  Vec2Int GetDescBoxPosition() const { return _descBoxPosition; }
  void SetDescBoxPosition(Vec2Int position) { _descBoxPosition = position; }
  void SetIsHighlightingItems(bool value) { _isHighlightingItems = value; }

 private:
  float _autoCloseDuration = 0;
  Vec2Int _descBoxPosition = AutomaticPosition;
  bool _isHighlightingItems = false;

  BOOST_DESCRIBE_CLASS(LevelElementProperties, (WindowProperties), (Description, ShouldMaskElement, TranslationKey), (),
                       ())
};

// One of the two steps of a super power's tutorial: selecting it, then aiming it.
class SuperPowerSelectProps : public WindowProperties {
 public:
  SuperPowerType superPowerType = {};
  int tutorialStep = 1;
  std::string descriptionFirst;
  Vec2Int descriptionFirstHandPosition = AutomaticPosition;  // automatic: on the button
  Vec2Int descriptionFirstBubblePosition;
  CellLocations descriptionSecondCellPositions;
  std::string descriptionSecond;
  Vec2Int descriptionSecondBubblePosition = AutomaticPosition;
  std::string translationKeyFirst, translationKeySecond;
};

// The sentence about the mission panel or the move counter.
class TargetPanelTutorialPopupProperties : public WindowProperties {
 public:
  static constexpr float DefaultSkipDelay = 0.66f;

  explicit TargetPanelTutorialPopupProperties(std::string translationKey = {}, float skipDelay = 0)
      : TranslationKey(std::move(translationKey)), TutorialSkipDelay(skipDelay > 0 ? skipDelay : DefaultSkipDelay) {}

  std::string TranslationKey;  // empty or "-": the popup's own text
  float TutorialSkipDelay;     // seconds before a tap closes the popup
};

inline bool IsCustomTranslationKey(const std::string& key) { return !key.empty() && key != "-"; }
