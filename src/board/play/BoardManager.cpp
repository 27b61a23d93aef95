/*
 * Connects the parts of the board to the game's signals, drives them each frame and keeps the
 * records they share. OnCreated hands most signals directly to the part that deals with them,
 * OnFrame runs the parts in a fixed order during gameplay, and ResetColumnManagers takes a level
 * down. Running actions are counted by turn through AddTurnId and RemoveTurnId, and the last
 * removal announces the end of the turn. The other methods mostly answer questions about the link,
 * the cells and the navigation exits from columnManagers and the static LinkStack.
 */
#include "board/play/BoardManager.h"

#include "board/connect_items/ConnectItemsGameModeController.h"
#include "board/level/LevelMission.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "board/specials/propeller/PropellerProjectileController.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Lists.h"
#include "sdk/core/MarketingSDK.h"

ENGINE_COMPONENT(BoardManager);

void BoardManager::OnCreated() {
  Singleton::OnCreated();
  // Only the registered instance goes on. A second one would otherwise handle each signal again
  // with its own parts.
  if (!IsInstance()) return;
  // The stack is static and outlives the manager, so pieces left from an earlier board must be
  // dropped here.
  BoardLinkController::LinkStack.clear();
  Signals::Get<PieceDamagedByLink>().AddListener(&Nearby, &NearbyDamage::OnPieceDamagedByLink);
  Signals::Get<ColumnStabilized>().AddListener(&Settling, &BoardSettling::CheckForAllColumnsStabilization);
  // Closing the options asks for UserControl, not for the state that was active before they
  // opened.
  Signals::Get<UI::Panels::Board::BoardOptionsStateChangeSignal>().AddListener(
      this, [this](bool isOpen) { ChangeBoardState(isOpen ? ::BoardState::Options : ::BoardState::UserControl); });
  Signals::Get<LevelMissionUpdate>().AddListener(this, &BoardManager::OnLevelMissionUpdated);
  Signals::Get<BoardRequestBackgroundFadeIn>().AddListener(&SetUp, &BoardSetUp::BackgroundFadeIn);
  Signals::Get<UIManagerRequestBoardStateChangeSignal>().AddListener(
      this, [this](::BoardState state) { ChangeBoardState(state); });
  Signals::Get<PieceSentToPool>().AddListener(&End, &LevelEnd::HandlePieceSentToPool);
  Signals::Get<LinkStackChanged>().AddListener(&Highlight, &LinkHighlight::OnLinkStackChanged);
  Signals::Get<LinkFinished>().AddListener(&Highlight, &LinkHighlight::OnLinkFinished);
  Signals::Get<BubbleSpawnerPieceExplodeFinished>().AddListener(&ShieldsOnRequest,
                                                                &ShieldLayer::OnBubbleSpawnerExplodeFinished);
  Signals::Get<CloudMakerActionRequested>().AddListener(&ShieldsOnRequest, &ShieldLayer::OnCloudMakerActionRequested);
  Signals::Get<BonusLevelCoinCollected>().AddListener(&End, &LevelEnd::OnBonusLevelCoinCollected);
  Signals::Get<BoardCellIsFreeForNavigation>().AddListener(this, &BoardManager::OnBoardCellIsFreeForNavigation);
  Signals::Get<RequestFinishLink>().AddListener(&Finish, &LinkFinish::FinishLink);
  Signals::Get<PropellerTutorialContinueClickedSignal>().AddListener(
      &Propellers, &PropellerGeneration::OnPropellerTutorialContinueClicked);
  Signals::Get<PropellerGenerationAnimationFinished>().AddListener(
      &Propellers, &PropellerGeneration::OnPropellerGenerationAnimationFinished);
  Signals::Get<ConnectItemGameModeCrossMarkRequested>().AddListener(
      &Variants, &VariantEndings::OnConnectItemGameModeCrossMarkRequested);
  MarketingSDK::OnApplicationPreFocus.Add(&Input, &BoardInput::OnApplicationPreFocus);
  // A pause cancels the touch, which must not count as a move.
  MarketingSDK::OnApplicationPrePause.Add(this, [this](bool isPaused) { Input.OnApplicationPreFocus(!isPaused); });
}

void BoardManager::InitializeAfterRemote() {
  BoardUtils::Initialize();
  LinkLine.Init(boardDrawLinkType, boardCamera);
  Link.Initialize();
  LinkAoe.Initialize();
}

void BoardManager::OnFrame() {
  // Outside gameplay the whole board stands still, falling columns and propellers included.
  if (GameStatus::CurrentGameState != GameState::Gameplay) return;
  // Touches are handled before the columns move, so they meet the board as the last frame left it.
  Input.GameQuitControl();
  Input.LinkControl();
  Input.VirtualLinkControlOnTutorial();
  End.LevelFinishedSkipControl();
  Replay.Step();
  Gravity.UpdateAllColumns();
  ConnectItemsGameModeController::Update();
  LinkLine.UpdatePointer();
  PropellerProjectileController::MoveAll();
}

void BoardManager::ResetColumnManagers() {
  // Without columns there is nothing to take down, so a repeated call does no harm.
  if (columnManagers.empty()) return;
  if (!IsLinkStackEmpty()) CancelLink(false);  // its pieces are about to return to their pools
  PoolManager::ReturnActiveRocketsAndPropellersToPool();
  // The vector owns the columns, so each one is reset before clear destroys it. AllBoardCells has
  // to be emptied too, or it would go on listing the cells of the old level.
  for (const auto& column : columnManagers) column->ResetColumnManager();
  columnManagers.clear();
  BoardUtils::AllBoardCells.clear();
}

void BoardManager::AssignToParentTransform(APoolable& poolable) {
  if (boardElementContainer) poolable.GetObject().SetParent(boardElementContainer.Get());
}

// An id of -1 means no turn and is ignored here and in RemoveTurnId, so callers need not test for
// it. Two calls with turn 7 make its count 2, and it then takes two removals to finish the turn.
void BoardManager::AddTurnId(int turnId) {
  if (turnId != -1) ++TurnIdDict[turnId];
}

void BoardManager::RemoveTurnId(int turnId) {
  if (turnId == -1) return;
  const auto turn = TurnIdDict.find(turnId);
  // A removal without a matching add is logged and changes nothing, so a count cannot drop below
  // zero.
  if (turn == TurnIdDict.end()) {
    Log::Error("TurnId : {} is already finished !", turnId);
  } else if (--turn->second == 0) {
    // The entry goes before the signal is sent, so a listener that starts a new action in the same
    // turn begins a fresh count. If turn 7 ends, is reopened and ends again, the second insert
    // fails and no second signal follows.
    TurnIdDict.erase(turn);
    // Where two turns overlap, a late effect can reopen a finished one. Invaders and bulbs must react only once.
    if (FinishedTurnIds.insert(turnId).second) Signals::Get<OnTurnFinished>().Dispatch(turnId);
  }
}

bool BoardManager::IsPieceTypeInLinkStack(PieceType pieceType) const {
  // The test for an empty stack must come first, as front() on an empty vector is undefined.
  return !IsLinkStackEmpty() && BoardLinkController::LinkStack.front()->GetPieceType() == pieceType;
}

bool BoardManager::IsInBoardLinkControllerLinkStack(const Piece& piece) const {
  return Game::Common::Contains(BoardLinkController::LinkStack, &piece);
}

void BoardManager::OnLevelMissionUpdated(const Ref<LevelMission>& levelMission, bool) {
  // Only completion matters here: cells whose items served the mission need a new priority once
  // nothing more is wanted from them.
  if (levelMission->count != 0) return;
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (cell->HasAnyItemRelatedWithCompletedMission(*levelMission)) cell->PriorityCalculationNeeded();
}

bool BoardManager::IsBoardAtLowestPlace(const BoardCell& boardCell) const {
  // The x of the location is used unchecked as an index into columnManagers, so the cell must
  // belong to the current board.
  const Vec2Int at = boardCell.Location();
  return at.y == columnManagers[static_cast<std::size_t>(at.x)]->GetLowestActiveBoardCellIndex();
}

// Searches the columns from the left and each from row 0 up, and returns the first empty exit with
// that id. Null means that no such exit is free at the moment, which callers must expect.
BoardCell* BoardManager::FindAndGetAnyNavigationBoardCellSuitableOutPointWithId(int navigationPairId) const {
  for (const auto& column : columnManagers)
    for (int row = 0; row < column->BoardCellCount(); ++row) {
      BoardCell& cell = column->GetBoardCell(row);
      if (cell.IsInitiated && !cell.Cell && cell.GetNavigationPairId() == navigationPairId &&
          cell.IsNavigationOutPoint())
        return &cell;
    }
  return nullptr;
}

void BoardManager::OnBoardCellIsFreeForNavigation(const Ref<BoardCell>& freedBoardCell) {
  // If no column has an exit, the walk over all the cells is skipped.
  if (std::none_of(columnManagers.begin(), columnManagers.end(),
                   [](const auto& column) { return column->HasOutPointNavigation(); }))
    return;
  // The freed cell is tested again before each call. Once a handler has put an item into it, the
  // remaining cells are no longer told that it is free.
  for (const auto& column : columnManagers)
    for (const auto& cell : column->BoardCells())
      if (freedBoardCell && !freedBoardCell->Cell) cell->HandleBoardCellIsFreeForNavigation(*freedBoardCell);
}
