// The floating reward controller of each live event.
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/floating/AFloatingRewardControllerBase.h"
#include "meta/rewards/floating/FloatingRewardSource.h"

namespace {

int LastLevelGain(MenuRewardsType type) {
  const auto gain = FloatingRewardSource::Of(type).LastLevelGain;
  return gain ? gain() : 0;
}

int DoubledUnderBoost(int gain) { return DoubleRewardsManager::WasLastLevelDoubled() ? 2 * gain : gain; }

int TeamGainOfLastLevel(MenuRewardsType type) {
  const auto source = FloatingRewardSource::Of(type).GainsByDifficulty;
  return source ? DoubledUnderBoost(source().Of(LevelManager::LastWonLevelDifficulty())) : 0;
}

// Base of the kinds that show a counter and that the boost doubles.
template <MenuRewardsType Kind>
class CountingKind : public AFloatingRewardControllerBase {
  MenuRewardsType FloatingRewardType() const override { return Kind; }
  bool CanBeAffectedFromDoubleBoost() const override { return true; }
};

// Base of the kinds without a counter, which fly one icon unless they say otherwise.
template <MenuRewardsType Kind>
class PlainKind : public AFloatingRewardControllerBase {
  MenuRewardsType FloatingRewardType() const override { return Kind; }
  bool CanBeAffectedFromDoubleBoost() const override { return false; }
  int GetItemsToTweenAmount() const override { return 1; }
  void ShowTextAnimation() override {}
};

// Base of the boost days, whose buttons update their progress when the icon lands or the show is cut short.
template <MenuRewardsType Kind, class UpdateButton>
class BoostDayKind : public PlainKind<Kind> {
  void OnAnimCompleted(const FloatingRewardsData&) override { Signals::Get<UpdateButton>().Dispatch(true); }
  void Hide() override {
    Signals::Get<UpdateButton>().Dispatch(true);
    AFloatingRewardControllerBase::Hide();
  }
};

class BadgeRaceFloatingRewardController : public CountingKind<MenuRewardsType::BadgeRaceEventProgress> {
  int GetItemsToTweenAmount() const override {
    return cachedData->LastLevelSuccess ? LastLevelGain(MenuRewardsType::BadgeRaceEventProgress) : NoFlight;
  }
  bool IsOnAnimCompletedBlocking() const override { return true; }
  void OnAnimCompleted(const FloatingRewardsData& data) override {
    Signals::Get<RequestShowBadgeRaceButtonMultiplierAnim>().Dispatch(data.LastLevelSuccess, GroupId(), Completion());
  }
  BOOST_DESCRIBE_CLASS(BadgeRaceFloatingRewardController, (AFloatingRewardControllerBase), (), (), ())
};

class JourneyPassFloatingRewardController : public CountingKind<MenuRewardsType::JourneyPassEvent> {
  int GetItemsToTweenAmount() const override {
    return DoubledUnderBoost(PointsForLevel(LevelManager::LastWonLevelDifficulty()));
  }
  bool IsOnAnimCompletedBlocking() const override { return true; }
  void OnAnimCompleted(const FloatingRewardsData&) override {
    Signals::Get<JourneyPassEventButtonEarnAnimationRequested>().Dispatch(Completion());
  }
  BOOST_DESCRIBE_CLASS(JourneyPassFloatingRewardController, (AFloatingRewardControllerBase), (), (), ())
};

class RushEventFloatingRewardController : public CountingKind<MenuRewardsType::RushEventProgress> {
  int GetItemsToTweenAmount() const override { return LastLevelGain(MenuRewardsType::RushEventProgress); }
  BOOST_DESCRIBE_CLASS(RushEventFloatingRewardController, (AFloatingRewardControllerBase), (), (), ())
};

class TeamBattleFloatingRewardController : public CountingKind<MenuRewardsType::TeamBattleEventProgress> {
  int GetItemsToTweenAmount() const override { return TeamGainOfLastLevel(MenuRewardsType::TeamBattleEventProgress); }
  BOOST_DESCRIBE_CLASS(TeamBattleFloatingRewardController, (AFloatingRewardControllerBase), (), (), ())
};

class TeamProgressiveFloatingRewardController : public CountingKind<MenuRewardsType::TeamProgressiveEventProgress> {
  int GetItemsToTweenAmount() const override {
    return TeamGainOfLastLevel(MenuRewardsType::TeamProgressiveEventProgress);
  }
  BOOST_DESCRIBE_CLASS(TeamProgressiveFloatingRewardController, (AFloatingRewardControllerBase), (), (), ())
};

class PiggyBankFloatingRewardController : public PlainKind<MenuRewardsType::PiggyBank> {
  int GetItemsToTweenAmount() const override { return LastLevelGain(MenuRewardsType::PiggyBank); }
  void OnAnimCompleted(const FloatingRewardsData&) override { Signals::Get<PiggyBankMenuAnimationEnded>().Dispatch(); }
  void Hide() override {
    Signals::Get<PiggyBankDataUpdated>().Dispatch(false);
    AFloatingRewardControllerBase::Hide();
  }
  BOOST_DESCRIBE_CLASS(PiggyBankFloatingRewardController, (AFloatingRewardControllerBase), (), (), ())
};

class DoubleColorBlasterFloatingRewardController
    : public BoostDayKind<MenuRewardsType::DoubleColorBlasterEvent,
                          RequestUpdateButtonProgressDoubleColorBlasterEvent> {
  BOOST_DESCRIBE_CLASS(DoubleColorBlasterFloatingRewardController, (AFloatingRewardControllerBase), (), (), ())
};

class TriplePlaneFloatingRewardController
    : public BoostDayKind<MenuRewardsType::TriplePlaneEvent, RequestUpdateButtonProgressTriplePlaneEvent> {
  BOOST_DESCRIBE_CLASS(TriplePlaneFloatingRewardController, (AFloatingRewardControllerBase), (), (), ())
};

class LevelRaceFloatingRewardController : public PlainKind<MenuRewardsType::LevelRace> {
  BOOST_DESCRIBE_CLASS(LevelRaceFloatingRewardController, (AFloatingRewardControllerBase), (), (), ())
};

class WinStreakFloatingRewardController : public PlainKind<MenuRewardsType::WinStreakEvent> {
  BOOST_DESCRIBE_CLASS(WinStreakFloatingRewardController, (AFloatingRewardControllerBase), (), (), ())
};

ENGINE_COMPONENT(BadgeRaceFloatingRewardController);
ENGINE_COMPONENT(JourneyPassFloatingRewardController);
ENGINE_COMPONENT(RushEventFloatingRewardController);
ENGINE_COMPONENT(TeamBattleFloatingRewardController);
ENGINE_COMPONENT(TeamProgressiveFloatingRewardController);
ENGINE_COMPONENT(PiggyBankFloatingRewardController);
ENGINE_COMPONENT(DoubleColorBlasterFloatingRewardController);
ENGINE_COMPONENT(TriplePlaneFloatingRewardController);
ENGINE_COMPONENT(LevelRaceFloatingRewardController);
ENGINE_COMPONENT(WinStreakFloatingRewardController);

}  // namespace
