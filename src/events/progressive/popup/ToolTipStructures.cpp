/*
 * Builds the tooltip and the explanation of a mission from localised pieces. The mission type
 * picks a sentence by its class and an item name by its exact type, and Fill then puts the words
 * into the placeholders.
 */
#include "events/progressive/popup/ToolTipStructures.h"

#include "engine/base/Text.h"
#include "engine/data/Record.h"

ENGINE_RECORD(std::shared_ptr<ToolTipStructures>);

std::string ToolTipStructures::ConfigureText(RewardState state, EventMissionType missionType) const {
  if (state == RewardState::Collected) return collected.Text();
  // A tooltip names no exact number: the word infoCount takes the place of the count. Active and
  // locked steps differ only in the action.
  return Fill(Sentence(missionType), missionType, state == RewardState::Active ? activeItemAction : lockedItemAction,
              infoCount);
}

std::string ToolTipStructures::InfoText(EventMissionType missionType, int missionCount) const {
  return Fill(Format("{0}\n{1}", Sentence(missionType), eventDescription.Text()), missionType, activeItemAction,
              Engine::ToText(missionCount));
}

std::string ToolTipStructures::Fill(const std::string& text, EventMissionType missionType, const std::string& action,
                                    const std::string& count) const {
  // The item goes in first, then the action, then the count. With the action "Collect", the item
  // "rockets" and the count "20", "{[action]} {[count]} {[item]}" becomes "Collect 20 rockets".
  const std::string withItem = Engine::Replace(text, "{[item]}", ItemName(missionType).Text());
  return Engine::Replace(Engine::Replace(withItem, "{[action]}", action), "{[count]}", count);
}

std::string ToolTipStructures::Sentence(EventMissionType missionType) const {
  switch (ClassOfMission(missionType)) {
    case MissionClass::DestroyColor: return collectSentence;
    case MissionClass::Create: return createSentence;
    case MissionClass::Use: return useSentence;
    case MissionClass::DestroyWith: return destroySentence;
    case MissionClass::Other: break;
  }
  // A mission of no known class has no sentence, so its tooltip stays empty and its explanation
  // holds only the line break and the description.
  return {};
}

const Engine::LocalisedText& ToolTipStructures::ItemName(EventMissionType missionType) const {
  using enum EventMissionType;
  switch (missionType) {
    case CreatePropeller:
    case UsePropeller:
    case DestroyWithPropeller: return propeller;
    case CreateRocket:
    case UseRocket:
    case DestroyWithRocket: return rocket;
    case CreateBomb:
    case UseBomb:
    case DestroyWithBomb: return bomb;
    case CreateColorBlaster:
    case UseColorBlaster:
    case DestroyWithColorBlaster: return colorBlaster;
    case DestroyGreenPiece: return greenPiece;
    case DestroyYellowPiece: return yellowPiece;
    case DestroyBluePiece: return bluePiece;
    case DestroyPurplePiece: return purplePiece;
    // DestroyRedPiece ends up here, and so does a type that has no case above.
    default: return redPiece;
  }
}
