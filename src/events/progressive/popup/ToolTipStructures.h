/*
 * Holds the localised words for the progressive event's popup and combines them into whole texts.
 * ConfigureText serves the tooltips of the rows and InfoText the explanation panel; both run a
 * sentence through the same filling step.
 */
#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/text/LocalisedText.h"
#include "events/progressive/EventItem.h"

// Follows from comparing a step with the saved one: later steps are locked, the same one is
// active, earlier ones are collected.
enum class RewardState { Locked, Active, Collected };

// The words from which the popup of the progressive event builds its explanations. The sentences carry "{[action]}",
// "{[item]}" and "{[count]}".
struct ToolTipStructures {
  // The first is a complete text; the other four are templates, one for each class of mission that
  // has a sentence.
  Engine::LocalisedText collected, collectSentence, useSentence, createSentence, destroySentence;
  Engine::LocalisedText activeItemAction, lockedItemAction;
  Engine::LocalisedText redPiece, greenPiece, yellowPiece, bluePiece, purplePiece, bomb, rocket, propeller,
      colorBlaster;
  // infoCount fills the place of the number in tooltips, whereas InfoText writes the real count.
  Engine::LocalisedText missionInfoText, eventDescription, grandPrize, infoCount;

  std::string ConfigureText(RewardState state, EventMissionType missionType) const;  // the tooltip of a step
  std::string InfoText(EventMissionType missionType, int missionCount) const;

 private:
  std::string Sentence(EventMissionType missionType) const;
  std::string Fill(const std::string& text, EventMissionType missionType, const std::string& action,
                   const std::string& count) const;
  // Refers to one of the members above, so it must not outlive this object.
  const Engine::LocalisedText& ItemName(EventMissionType missionType) const;

  BOOST_DESCRIBE_CLASS(ToolTipStructures, (),
                       (collected, collectSentence, useSentence, createSentence, destroySentence, activeItemAction,
                        lockedItemAction, redPiece, greenPiece, yellowPiece, bluePiece, purplePiece, bomb, rocket,
                        propeller, colorBlaster, missionInfoText, eventDescription, grandPrize, infoCount),
                       (), ())
};
