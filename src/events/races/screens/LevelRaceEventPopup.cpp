/*
 * Supplies what is particular to the level race in the shared race popup: the finish score, the
 * description, the rewards, the player's rank at the finish and the places shown for the group.
 * Most of it is asked from LevelRaceEventManager at the moment of need, so nothing about the race
 * is stored here. The route at the end opens the popup when its request signal arrives.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/particles/ParticleGraphic.h"
#include "events/races/LevelRaceEventManager.h"
#include "events/races/screens/ARaceEventPopup.h"
#include "events/races/screens/LevelRaceEventPlayerUIItem.h"

namespace {

// Five zeppelins race to the target, and the first three win the chests of their ranks.
class LevelRaceEventPopup : public ARaceEventPopup<LevelRaceEventManager, LevelRaceEventPlayerUIItem> {
 public:
  std::vector<Ref<GenericButton>> chestRankButtons;  // of the ranks 1 to 3
  Vec2 chestPadding;                                 // like badgePadding
  std::vector<Ref<Engine::ParticleGraphic>> levelRaceEventPanelParticle;

 protected:
  void AddListeners() override {
    ARaceEventPopup::AddListeners();
    // Only the first item's claim button is wired, and OnRewarded animates that same one. The list
    // must have an item by now, because front() on an empty vector is undefined.
    playerItems.front()->OnClaimButtonClicked.Add(this, &LevelRaceEventPopup::Collect);
    for (int rank = 1; const Ref<GenericButton>& button : chestRankButtons) {
      // The lambda copies the rank, so the later ++rank does not change what an earlier button
      // shows.
      button->Clicked.Add(this,
                          [this, rank, chest = button] { ShowRewards(*chest, RewardsOfRank(rank), chestPadding); });
      ++rank;
    }
  }

  void On_UIOPen() override {
    ARaceEventPopup::On_UIOPen();
    for (const Ref<Engine::ParticleGraphic>& particle : levelRaceEventPanelParticle) particle->Play();
  }
  void On_UIClose() override {
    ARaceEventPopup::On_UIClose();
    for (const Ref<Engine::ParticleGraphic>& particle : levelRaceEventPanelParticle) particle->StopAndClear();
  }

  int Target() const override { return LevelRaceEventManager::GetFinishScore(); }
  std::string Description() const override {
    return Engine::Replace(descriptionString.Text(), "{{count}}", Engine::ToText(Target()));
  }
  int RankAtFinish() const override { return LevelRaceEventManager::GetUserRank(UserUtils::UserId()); }
  std::vector<EventTypeAmount> RewardsOfRank(int rank) const override {
    // The rank is the index as it stands, not shifted by one: the first chest reads [1].
    return Race().GetRewardTypesAndAmounts()[rank];
  }
  void OnRewarded() override { playerItems.front()->AnimateClaimButton(); }

  // Who has finished keeps his rank, whatever the order of the list.
  void ArrangePlayers(const std::vector<User>& group) override {
    for (int position = 1; const User& user : group) {
      // With a target of 20, a user on 20 whom the manager ranks second shows 2 even when listed
      // first, while a user on 15 in third position shows 3.
      ShowPlayer(user, user.score == Target() ? LevelRaceEventManager::GetUserRank(user.userID) : position);
      ++position;
    }
  }

 private:
  using Base = ARaceEventPopup<LevelRaceEventManager, LevelRaceEventPlayerUIItem>;
  BOOST_DESCRIBE_CLASS(LevelRaceEventPopup, (Base), (chestRankButtons, chestPadding, levelRaceEventPanelParticle), (),
                       ())
};
ENGINE_COMPONENT(LevelRaceEventPopup);

const ScreenRoute LevelRacePopupRoute = ScreenRoute::Open<RequestShowLevelRaceEventPopup>(
    "LevelRaceEvent_Popup", &MakeRaceProperties<LevelRaceEventManager>);

}  // namespace
