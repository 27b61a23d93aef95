#pragma once
#include <memory>
#include <set>
#include <vector>

#include "board/effects/background/BackgroundManager.h"
#include "board/effects/camera/BoardCameraSettings.h"
#include "board/effects/link/BoardLinkAoeController.h"
#include "board/effects/link/LinkLineController.h"
#include "board/grid/ColumnManager.h"
#include "board/link/BoardInput.h"
#include "board/link/BoardLinkController.h"
#include "board/link/LinkFinish.h"
#include "board/link/LinkHighlight.h"
#include "board/link/NearbyDamage.h"
#include "board/play/BoardGravity.h"
#include "board/play/BoardSetUp.h"
#include "board/play/BoardSettling.h"
#include "board/play/BoardStates.h"
#include "board/play/BoosterPlacement.h"
#include "board/play/LevelEnd.h"
#include "board/play/PropellerGeneration.h"
#include "board/play/ShieldLayer.h"
#include "board/play/SuperPowerSelection.h"
#include "board/play/VariantEndings.h"
#include "board/replay/ReportReplay.h"
#include "engine/base/OrderedMap.h"
#include "engine/canvas/Graphic.h"
#include "engine/draw/Camera.h"
#include "foundation/managers/Singleton.h"

class APoolable;

// Runs a level on the board. It is the facade that items and effects call; the work is done by its parts, each in its
// own file.
class BoardManager : public Singleton<BoardManager> {
 public:
  // Set by the template of the game's scene.
  Ref<Engine::Camera> boardCamera, fxCamera;
  Ref<Engine::Graphic> boardBgImage;  // darkened while a super power is aimed
  Engine::Curve boardStartAnimationCurve;
  Ref<Object> boardElementContainer;
  std::shared_ptr<BoardCameraSettings> boardCameraSettings;
  Ref<BackgroundManager> backgroundManager;
  BoardDrawLinkType boardDrawLinkType = BoardDrawLinkType::LinkWithParticle;
  Ref<Object> crossMarkContainer;
  BoardStateTransitionDictionary allowedStateTransitions = BoardStates::AllTransitions();
  bool userBlockingLogActive = false;  // logs why a touch is refused

  // The state of the level.
  std::vector<std::unique_ptr<ColumnManager>> columnManagers;  // from the left
  std::vector<int> TopBoardCellIndexes;                        // by column, the highest row with an active cell or -1
  std::vector<std::vector<int>> BigPieceLocations;
  Vec2Int CurrentBoardSize;
  ::BoardState BoardState = ::BoardState::None;
  bool IsActive = false;
  bool AreAllColumnsStabilized = true;
  bool IsShuffleRequested = false;  // the shuffle runs when the player's turn begins
  bool IsTakingBoardInput = false;  // the current touch began while the board accepted input
  bool IsVirtualTutorialLinkPlaying = false;
  bool ShouldWaitStabilizationAfterSpecialPieceAction = false;
  bool IsPropellerTooltipBlockingBoardInput = false;
  bool IsContinueWithExtraMoveUsed = false;
  bool IsSuperPowerUsed = false;
  SuperPowerType SelectedSuperPower = {};
  std::vector<PieceType> PlacedBoosterColorBlasterTypes;
  int LinkCount = 0;  // links finished in this level
  double LevelStartTime = 0;
  float LevelTime = 0;  // seconds until the last mission was completed
  int MoveLeftCountOnMissionCompleted = 0;
  bool IsSkipActionTaken = false;  // the player has skipped the level-end sequence

  // The parts that do the work.
  BoardStates States{*this};
  BoardSetUp SetUp{*this};
  BoosterPlacement Boosters{*this};
  BoardInput Input{*this};
  BoardLinkController Link{*this};
  LinkLineController LinkLine;
  BoardLinkAoeController LinkAoe;
  LinkHighlight Highlight{*this};
  LinkFinish Finish{*this};
  NearbyDamage Nearby{*this};
  BoardGravity Gravity{*this};
  BoardSettling Settling{*this};
  ShieldLayer ShieldsOnRequest{*this};
  LevelEnd End{*this};
  SuperPowerSelection SuperPowers{*this};
  PropellerGeneration Propellers{*this};
  VariantEndings Variants{*this};
  ReportReplay Replay{*this};

  // The interface for the rest of the game.
  void InitializeAfterRemote();
  void PreCreateLevel() { SetUp.PreCreateLevel(); }
  void CreateLevel(Level& level, bool isRetry) { SetUp.CreateLevel(level, isRetry); }
  void ResetColumnManagers();
  void UpdateBoardCellLevelBasedParams() { SetUp.UpdateBoardCellLevelBasedParams(); }
  void ResetBoardCamPos() { SetUp.ResetBoardCamPos(); }
  void AssignToParentTransform(APoolable& poolable);
  Object* GetBoardElementContainerTransform() const { return boardElementContainer.Get(); }
  void AddCbTypeToPlacedBoosterColorBlasterTypes(PieceType type) { PlacedBoosterColorBlasterTypes.push_back(type); }

  void ChangeBoardState(::BoardState newBoardState, float actionInvokeDelay = 0) {
    States.ChangeBoardState(newBoardState, actionInvokeDelay);
  }
  bool CanSwitchBoardState() const { return States.CanSwitchBoardState(); }

  void SetInputBlocking(const std::string& reason, bool state) { Input.SetInputBlocking(reason, state); }
  void SetPropellerTooltipBlockingBoardInput(bool state) { IsPropellerTooltipBlockingBoardInput = state; }
  void SetShouldWaitStabilizationAfterSpecialPieceAction(bool value) {
    ShouldWaitStabilizationAfterSpecialPieceAction = value;
  }
  void SetIsVirtualTutorialLinkPlaying(bool status) { IsVirtualTutorialLinkPlaying = status; }
  void SetVirtualTutorialLinkInputPosition(Vec3 position) { Input.SetVirtualTutorialLinkInputPosition(position); }

  void Shift() { Gravity.Shift(); }
  void FillExtras() { Gravity.FillExtras(); }
  void CheckForAllColumnsStabilization() { Settling.CheckForAllColumnsStabilization(); }
  void ContinueWithExtraMove(int extraMoveCount,
                             const std::vector<Game::EventSystem::ProgressiveEvent::EventRewardType>& eventRewardTypes,
                             const DiffInfo& diffInfo) {
    Variants.ContinueWithExtraMove(extraMoveCount, eventRewardTypes, diffInfo);
  }
  void SwitchToOutOfMove() { Variants.SwitchToOutOfMove(); }
  void SwitchToSuccess() { Variants.SwitchToSuccess(); }
  void CheckAllColumnsStabilizationForBonusLevelEarlyQuit() {
    Variants.CheckAllColumnsStabilizationForBonusLevelEarlyQuit();
  }
  void IncreaseNumberOfWaitingMissionPieceAtBottom() { ++Settling.NumberOfWaitingMissionPieceAtBottom; }
  void DecreaseNumberOfWaitingMissionPieceAtBottom() { --Settling.NumberOfWaitingMissionPieceAtBottom; }

  // The link that is being drawn.
  void FinishLink() { Finish.FinishLink(); }
  void CancelLink(bool shouldCallShift) { Finish.CancelLink(shouldCallShift); }
  void CalculateLinkableBoardCells(bool isFromLinking) { Highlight.CalculateLinkableBoardCells(isFromLinking); }
  bool IsLinkStackEmpty() const { return BoardLinkController::LinkStack.empty(); }
  bool IsPieceTypeInLinkStack(PieceType pieceType) const;  // all pieces of a link have one type
  bool IsInBoardLinkControllerLinkStack(const Piece& piece) const;

  // The number of running actions by turn id. A turn is finished when its last action ends.
  Engine::OrderedMap<int, int> TurnIdDict;
  std::set<int> FinishedTurnIds;
  void AddTurnId(int turnId);
  void RemoveTurnId(int turnId);

  // Teleports, and birds that have reached the bottom.
  bool CanTeleportPiece(const Piece& piece) const { return !End.IsFixed(piece); }
  bool IsBoardAtLowestPlace(const BoardCell& boardCell) const;
  BoardCell* FindAndGetAnyNavigationBoardCellSuitableOutPointWithId(int navigationPairId) const;

  void OnCreated() override;
  void OnFrame() override;

 private:
  void OnBoardCellIsFreeForNavigation(const Ref<BoardCell>& freedBoardCell);
  void OnLevelMissionUpdated(const Ref<LevelMission>& levelMission, bool shouldIgnoreAnimDelay);

  BOOST_DESCRIBE_CLASS(BoardManager, (Component),
                       (boardCamera, fxCamera, boardBgImage, boardStartAnimationCurve, boardElementContainer,
                        boardCameraSettings, backgroundManager, boardDrawLinkType, crossMarkContainer,
                        allowedStateTransitions, userBlockingLogActive),
                       (), ())
};
