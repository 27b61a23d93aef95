/*
 * CreateLevel builds a level's board in one synchronous pass and starts the entry animation; the
 * player gets control later, through callbacks. It stops the previous entry tween, puts the shared
 * BoardManager state back to its start values, creates the columns and then frames the cameras.
 * Enter schedules PlaceBoosters, which chains boosters, win-streak gifts and the first propeller
 * check. The order matters: the framing needs the range of active cells, and the camera position
 * it stores is the one that the shake reset and ResetBoardCamPos use.
 */
#include "board/play/BoardSetUp.h"

#include <map>
#include <string>

#include "analytics/TallymetricEventHelper.h"
#include "board/effects/camera/ScreenShaker.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelErrorPrefix.h"
#include "board/level/LevelManager.h"
#include "board/play/ApsStatus.h"
#include "board/play/BoardManager.h"
#include "board/play/LevelStartHook.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "engine/tween/Tweens.h"
#include "foundation/enums/CharacterInGameSpineType.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "player/GlobalSaveData.h"

namespace Tweens = Engine::Tweens;

namespace {

constexpr float EntryDuration = 0.35f, EntryDelay = 0.3f;
constexpr float FirstLevelDelay = 0.05f;

using Hooks = std::map<std::pair<LevelStartHook::Moment, std::string>, void (*)()>;
// A function-local static is built on the first call, so a LevelStartHook constructed during
// static initialization can register whatever the order of the source files.
Hooks& AllHooks() {
  static Hooks hooks;
  return hooks;
}

}  // namespace

// The key is the moment plus the name, so a second hook with the same pair replaces the first.
LevelStartHook::LevelStartHook(const char* name, Moment moment, void (*begin)()) { AllHooks()[{moment, name}] = begin; }

// The map sorts by moment and then by name, so the hooks of one moment run in order of name, not
// of registration.
void LevelStartHook::Run(Moment moment) {
  for (const auto& [key, begin] : AllHooks())
    if (key.first == moment) begin();
}

void BoardSetUp::PreCreateLevel() {
  // A pending entry would otherwise still call PlaceBoosters, but on the next level's board.
  _entry.Kill();
  _board.End.Stop();
}

void BoardSetUp::CreateLevel(Level& level, bool isRetry) {
  PreCreateLevel();
  ErrorReport::BeginBoard(level);
  LevelStartHook::Run(LevelStartHook::BeforeBoard);
  _board.CurrentBoardSize = level.boardSize;
  _board.ChangeBoardState(BoardState::NotInBoardPlay);
  ResetLevelState();
  if (_board.backgroundManager) _board.backgroundManager->CreateBackground(level.GetIsActiveMatrix(), nullptr);
  level.SetLevelEndingGoldAmount(0);
  CreateColumns(level);

  BoardUtils::OnLevelStart();
  BoardUtils::SetMinAndMaxActiveBoardCellIndexes();
  ArrangeCamera();
  ScreenShaker::ResetAllShakeTweens(_initialCameraPos, false);
  UpdateBoardCellLevelBasedParams();
  level.UpdateItemsWithMissionTargetList();
  level.SetCustomMissionCounts();
  LevelStartHook::Run(LevelStartHook::BoardStands);

  // A raised time scale may stay only while ApsStatus is active; otherwise it would carry over
  // into this level.
  if (Time::Scale() > 1 && !ApsStatus::isActive) {
    Log::Error("{} TimeScale was higher than 1 : {}, correcting back to 1",
               Game::Common::Utils::GetLevelInfoForErrorLogging(), Time::Scale());
    Time::SetScale(1);
  }
  // Enter only schedules the entry, so the lines below have run before PlaceBoosters starts.
  Enter();
  CountLevel(level, isRetry);
  _board.BigPieceLocations = BoardUtils::GetBigPiecesOnBoard();
  level.AddListeners();
}

// BoardManager outlives a level, so each flag or counter that a level changes has to be put back
// here, or the next level starts with the old value.
void BoardSetUp::ResetLevelState() {
  _board.Replay.Reset();
  _board.CancelLink(false);
  _board.SuperPowers.Reset();
  _board.ShouldWaitStabilizationAfterSpecialPieceAction = _board.IsPropellerTooltipBlockingBoardInput = false;
  _board.IsContinueWithExtraMoveUsed = _board.IsSuperPowerUsed = false;
  _board.IsActive = true;
  _board.LevelStartTime = Time::Now();
  _board.LinkCount = 0;
  _board.IsShuffleRequested = false;
  _board.PlacedBoosterColorBlasterTypes.clear();
  _board.Boosters.Reset();
  _board.End.Reset();
  _board.Variants.HideCrossMark();
  _board.Settling.Reset();
  _board.Propellers.Reset();
}

void BoardSetUp::CreateColumns(const Level& level) {
  // A column without active cells keeps -1. With active cells at y 0, 1 and 4 the entry becomes 4,
  // even if 2 and 3 are inactive.
  _board.TopBoardCellIndexes.assign(static_cast<std::size_t>(level.boardSize.x), -1);
  for (const auto& cell : level.boardCellMetas)
    if (int& top = _board.TopBoardCellIndexes[static_cast<std::size_t>(cell->location.x)]; cell->isActive)
      top = std::max(top, cell->location.y);

  _board.ResetColumnManagers();
  PoolManager::ReturnParticleSpinesOnLevelStart();
  _board.TurnIdDict.clear();
  _board.FinishedTurnIds.clear();
  _board.Nearby.Reset();
  for (int x = 0; x < level.boardSize.x; ++x) {
    _board.columnManagers.push_back(std::make_unique<ColumnManager>());
    _board.columnManagers.back()->CreateBoardCells(x, level);
  }
  _board.Gravity.Reset(_board.columnManagers.size());
  // Init has a pass of its own, so it runs when each column has its cells and Gravity knows the
  // number of columns.
  for (const auto& column : _board.columnManagers) column->Init();
  _board.AreAllColumnsStabilized = true;
}

void BoardSetUp::UpdateBoardCellLevelBasedParams() {
  for (const auto& column : _board.columnManagers)
    for (const auto& cell : column->BoardCells()) {
      cell->ForcePriorityUpdateForInitialize();
      cell->UpdatePositionOnUILayer();
    }
}

void BoardSetUp::ArrangeCamera() {
  // Without a camera or its settings, _initialCameraPos keeps its previous value.
  if (!_board.boardCamera || !_board.boardCameraSettings) return;
  const BoardCameraSettings::Framing framing = _board.boardCameraSettings->Frame(
      _board.CurrentBoardSize, {BoardUtils::MinActiveBoardCellIndexX, BoardUtils::MinActiveBoardCellIndexY},
      {BoardUtils::MaxActiveBoardCellIndexX, BoardUtils::MaxActiveBoardCellIndexY});
  _initialCameraPos = framing.Position;
  // Both cameras get the same position and size, so that effects line up with the board. Either
  // may be absent.
  for (const auto& camera : {_board.boardCamera, _board.fxCamera}) {
    if (!camera) continue;
    camera->GetTransform().SetPosition(_initialCameraPos);
    camera->size = framing.Size;
  }
}

void BoardSetUp::ResetBoardCamPos() {
  if (_board.boardCamera) _board.boardCamera->GetTransform().SetPosition(_initialCameraPos);
}

void BoardSetUp::Enter() {
  const Action<> onEntered(this, &BoardSetUp::PlaceBoosters);
  // Below level 2, or without a camera, there is no slide, but PlaceBoosters must still be called,
  // or the player would never get control.
  if (GlobalSaveData::_level < 2 || !_board.boardCamera) {
    _entry = Tweens::Call(FirstLevelDelay, onEntered);
    return;
  }
  const Engine::Camera& camera = *_board.boardCamera;
  const float width = camera.ViewportToWorld({1, 1}).x - camera.ViewportToWorld({0, 0}).x;
  Transform& place = camera.GetTransform();
  const Vec3 framed = place.LocalPosition();
  // Starts one view width to the left and slides back. If the view spans x -3 to 3 and the framed
  // x is 0, the camera jumps to -6 and returns to 0 in 0.35 seconds, after a wait of 0.3.
  place.SetLocalPosition(framed - Vec3(width, 0, 0));
  _entry = Tweens::MoveLocalX(place, framed.x, EntryDuration)
               .SetEase(_board.boardStartAnimationCurve)
               .SetDelay(EntryDelay)
               .OnComplete(onEntered);
}

// The lambdas are defined in reverse order of running: PlaceBoosters, then placeGifts, then begin,
// whose TryGeneratingPropeller leads to UserControl.
void BoardSetUp::PlaceBoosters() {
  const auto begin = [this] {
    _board.Replay.PlaceRecordedBoosters();
    ErrorReport::CreatedLevel();
    _board.Settling.TryGeneratingPropeller(BoardState::UserControl);
  };
  const auto placeGifts = [this, begin] { _board.Boosters.PlaceWinStreakBoosters(Action<>(this, begin)); };
  _board.Boosters.PlaceBoosters(Action<>(this, placeGifts));
  Signals::Get<RequestCharacterInGameAnimation>().Dispatch(CharacterInGameSpineType::Wave);
}

// A retry is counted as Restart even if the level is also being played for the first time.
void BoardSetUp::CountLevel(const Level& level, bool isRetry) {
  const bool isFirstTry = GlobalSaveData::_isPlayingCurrentLevelFirstTime;
  TallymetricEventHelper::CreateKnotwellData(isRetry      ? LevelJoinType::Restart
                                             : isFirstTry ? LevelJoinType::NewGame
                                                          : LevelJoinType::NewLevel,
                                             level);
  GlobalSaveData::_wasLastLevelBonus = level.IsBonus() || level.IsConnectItems();
  GlobalSaveData::SetLastShownLevel(GlobalSaveData::_level);
}

void BoardSetUp::BackgroundFadeIn() {
  if (_board.boardBgImage) {
    // A tween still running on the image would overwrite the white set next.
    Tweens::Kill(_board.boardBgImage);
    _board.boardBgImage->color = Color::White;
  }
  if (_board.backgroundManager) _board.backgroundManager->ChangeBackgroundColorToDefault();
}
