#pragma once
#include <deque>
#include <memory>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "foundation/enums/GameState.h"
#include "foundation/managers/Singleton.h"
#include "foundation/records/SerializedDictionary.h"
#include "meta/rewards/MenuRewardControllerBase.h"
#include "meta/rewards/MenuRewardsHook.h"
#include "meta/rewards/MenuRewardsPlacementInformation.h"
#include "ui/menu/pager/MenuBlock.h"

namespace UI::MenuRewards {

using RewardControllerDictionary = SerializedDictionary<MenuRewardsType, Ref<MenuRewardControllerBase>>;
using PlacementInformationDictionary = SerializedDictionary<int, MenuRewardsPlacementInformation>;

// Plays reward animations on the main menu; it grants nothing. After a level it plays a waiting list, one record at a
// time. RequestShowMenuRewardsDataImmediate plays all records of a request side by side, at any time.
class MenuRewardsManager : public Singleton<MenuRewardsManager> {
 public:
  RewardControllerDictionary controllerDictionary;
  PlacementInformationDictionary placementDictionary;
  bool blockPlayingIdleRewardAnimations = false;
  Ref<Engine::Canvas> menuRewardsCanvas;

  // In world units. The success panel writes where its star was, the currency bar where its icons are.
  static inline Rect MetaRewardBounds;
  static inline Vec3 GoldImagePos, StarImagePos, HealthImagePos;

  static bool IsShowingAnyRewards();
  // The menu takes no input until the rewards have played. A popup that opens by itself must wait: it could not be
  // closed, and the player could not collect what lies below it.
  static bool HoldsInput();
  static bool AreRewardsDue();  // They follow as soon as the popup before them closes.
  static bool ShouldBlockUIForOfflineCases() { return Instance() && Instance()->_shouldBlockUIForOfflineCases; }
  static bool BlockPlayingIdleRewardAnimations() { return Instance() && Instance()->blockPlayingIdleRewardAnimations; }
  static void ResetSpeedUp();  // Undoes the time scale that tapping has raised.

  // For a feature that brings its own controller. It replaces the one that the type had.
  void RegisterController(MenuRewardsType type, MenuRewardControllerBase& controller);
  // The layout for this many items, or else the one with the nearest count.
  const MenuRewardsPlacementInformation& GetPlacement(int itemCount) const;

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  struct ImmediateRequest {
    std::size_t Remaining = 0;
    Action<> OnComplete;
  };
  // A record that its controller plays, or that waits until the controller is free.
  struct Presentation {
    std::shared_ptr<MenuRewardsData> Data;
    std::shared_ptr<ImmediateRequest> Request;  // null for a record of the waiting list
    Ref<MenuRewardControllerBase> Controller = nullptr;
    bool HasStarted = false;
  };

  void JoinUIFrame();
  void CheckConfiguration() const;
  void OnGameStateChanged(GameState oldState, GameState newState);

  void OnMenuShownAfterLevelFinished(bool isSuccess);
  void OnMenuShown();
  void ShowNextPopupBeforeRewards();
  void BuildWaitingList();
  void AddWonLevelResults();
  void ShowNextWaitingRecord();
  void ReleaseCountersWithoutAnimation() const;

  void ShowImmediately(const MenuRewardsDatas& datas, const Action<>& onComplete);
  void Enqueue(const std::shared_ptr<MenuRewardsData>& data, const std::shared_ptr<ImmediateRequest>& request);
  void StartPresentations();
  void OnControllerCompleted(MenuRewardControllerBase& controller, const std::shared_ptr<MenuRewardsData>& data);
  void Complete(const Presentation& presentation);
  void Interrupt();

  void UpdateSpeedUp();
  void ResetBlockAndSpeedUp();

  MenuRewardsDatas _preWaitingMenuRewardsDatas, _postWaitingMenuRewardsDatas;
  std::deque<std::shared_ptr<MenuRewardsData>> _waitingMenuRewardsDatas;
  std::deque<MenuRewardsHook::Popup> _beforeMenuRewardsTuples;
  std::vector<Presentation> _presentations;                           // oldest first
  std::vector<std::shared_ptr<ImmediateRequest>> _immediateRequests;  // oldest first
  int _popupBeforeRewardsId = 0;  // Only the first close of the latest popup goes on.

  bool _isOnMenuShownAfterLevelFinishedEverCalled = false;
  bool _isLatestMainMenuPanelTransitionIsAfterSuccessfulLevel = false;
  bool _isBeforeWaitingList = false;  // what the player opened during the rewards of a popup would cover the list
  bool _isShowingWaitingListRewards = false;
  bool _isProgressiveGoingToBlockInput = false;
  bool _isRewardEarnPopupActive = false;
  bool _shouldBlockUIForOfflineCases = false, _shouldBlockUIForEventManagerCases = false;

  MenuBlock _menuBlock{MainMenuScrollBlockReasons::ShowingReward};
  float _speedUpMultiplier = 1;
  float _speedUpStartDelay = 0;

  BOOST_DESCRIBE_CLASS(MenuRewardsManager, (Component),
                       (controllerDictionary, placementDictionary, blockPlayingIdleRewardAnimations, menuRewardsCanvas),
                       (), ())
};

}  // namespace UI::MenuRewards

using UI::MenuRewards::MenuRewardsManager;
