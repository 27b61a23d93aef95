#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/text/LocalisedText.h"
#include "foundation/enums/ItemTypes.h"
#include "guidance/tutorials/NamedIds.h"
#include "guidance/tutorials/TutorialProperties.h"

// The assets that hold the sentences of the tutorials. Each lies in assets/ under the name of its class.

// The sentence for a link that makes this special piece.
struct ForcedMechanicsTutorialInfo {
  PieceType cellId = PieceType::None;
  std::string descriptionText, TranslationKey;
};
BOOST_DESCRIBE_STRUCT(ForcedMechanicsTutorialInfo, (), (cellId, descriptionText, TranslationKey))

// The sentences of forced links.
struct ForcedMechanicsTutorialInfos {
  std::vector<ForcedMechanicsTutorialInfo> infos;
  std::string forcedSpecialComboDescText, comboLinkTranslationKey, comboTapTranslationKey;
};
BOOST_DESCRIBE_STRUCT(ForcedMechanicsTutorialInfos, (),
                      (infos, forcedSpecialComboDescText, comboLinkTranslationKey, comboTapTranslationKey))

// The sentence that asks for a tap on this special piece.
using SpecialPieceTutorialInfo = ForcedMechanicsTutorialInfo;

// The sentences of all special pieces.
struct SpecialPieceTutorialInfos {
  std::vector<SpecialPieceTutorialInfo> infos;
};
BOOST_DESCRIBE_STRUCT(SpecialPieceTutorialInfos, (), (infos))

// The sentence about one combo.
struct SpecialComboPieceInfo {
  Game::SpecialPiece::SpecialComboPieceType type = {};
  std::string description, TranslationKey;
};
BOOST_DESCRIBE_STRUCT(SpecialComboPieceInfo, (), (type, description, TranslationKey))

// The sentences of all combos.
struct SpecialComboPieceInfos {
  std::vector<SpecialComboPieceInfo> infos;
};
BOOST_DESCRIBE_STRUCT(SpecialComboPieceInfos, (), (infos))

// The two sentences about one super power.
struct SuperPowerTutorialInfo {
  SuperPowerType type = {};
  std::string descriptionFirst;
  Vec2Int descriptionFirstBubblePosition, descriptionFirstHandPosition = AutomaticPosition;
  std::string descriptionSecond, translationKeyFirst, translationKeySecond;
};
BOOST_DESCRIBE_STRUCT(SuperPowerTutorialInfo, (),
                      (type, descriptionFirst, descriptionFirstBubblePosition, descriptionFirstHandPosition,
                       descriptionSecond, translationKeyFirst, translationKeySecond))

// The sentences of all super powers.
struct SuperPowerTutorialInfos {
  std::vector<SuperPowerTutorialInfo> infos;
};
BOOST_DESCRIBE_STRUCT(SuperPowerTutorialInfos, (), (infos))

// The sentence about bonus levels.
struct BonusLevelTutorialInfo {
  Engine::LocalisedText description;
};
BOOST_DESCRIBE_STRUCT(BonusLevelTutorialInfo, (), (description))

// The sentence about one board element.
struct LevelElementInfo {
  int cellId = 0;
  LevelElementProperties properties;
};
BOOST_DESCRIBE_STRUCT(LevelElementInfo, (), (cellId, properties))

// All board elements that are explained at their first appearance.
struct LevelElementInfos {
  std::vector<LevelElementInfo> levelElementInfos;

  static NamedIds GetCellNames() { return NamedIdsOf<PieceType, ObstacleType, ShieldType>(); }
};
BOOST_DESCRIBE_STRUCT(LevelElementInfos, (), (levelElementInfos))

// The first entry whose member has this value, or null.
template <class Info, class Key>
const Info* FindTutorialInfo(const std::vector<Info>& infos, Key Info::*member, Key value) {
  const auto found = std::find_if(infos.begin(), infos.end(), [&](const Info& info) { return info.*member == value; });
  return found != infos.end() ? &*found : nullptr;
}
