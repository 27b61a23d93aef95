/*
 * Keeps the move count and leads a won level from its last mission to GameSuccess. MissionComplete
 * fixes the reward at once, starts the celebration and schedules either the success itself or the
 * conversion of the remaining moves. After a round of firing, ConversionHasSettled starts another
 * one for pieces uncovered meanwhile, or adds the late gold and ends the level. A skip stops the
 * pending steps and goes to the same final state, so the gold is computed in advance instead of
 * being summed up from the explosions. Reset has to clear this shared state between levels.
 */
#include "board/play/LevelEnd.h"

#include <limits>

#include "board/grid/BoardScans.h"
#include "board/grid/BoardSettings.h"
#include "board/level/BonusLevel.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/ApsStatus.h"
#include "board/play/BoardHud.h"
#include "board/play/BoardManager.h"
#include "board/play/LastMovesWarning.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/CharacterInGameSpineType.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"

using Brivanta::Utility::GenericUtilities::InputHandler;
namespace Tweens = Engine::Tweens;

namespace {

constexpr float AnnouncementDelay = 0.75f;  // after the last piece has reached its mission
constexpr float SkipDelay = 0.4f;
constexpr float TesterPause = 3;
constexpr float TapInterval = 0.5f;

Level& CurrentLevel() { return *LevelManager::Instance()->CurrentLevel(); }

}  // namespace

// GameSuccess counts too. The propeller generation relies on this: once the end has begun,
// completed missions no longer hold back its callback.
bool LevelEnd::HasBegun(BoardState state) {
  return state == BoardState::MissionCompleted || state == BoardState::MissionCompletedPieceConversion ||
         state == BoardState::GameSuccess;
}

void LevelEnd::Stop() {
  EndFiring();
  _missionCompleteDelayedCall.Kill();
  for (const Engine::Tween& tween : _pieceChangeAndFireDelayedCall) tween.Kill();
  _pieceChangeAndFireDelayedCall.clear();
}

void LevelEnd::Reset() {
  Stop();
  // Has to follow Stop, which sets this flag to true through EndFiring.
  _isLevelEndFireTweenKilled = false;
  _isTapToSkipSignalSent = _board.IsSkipActionTaken = false;
  // Infinity keeps the skip locked until BeginCelebration sets a real time.
  _tapToSkipEnableTime = std::numeric_limits<double>::infinity();
  _fixedSpecialPiecesOnLevelEnd.clear();
  _bonusLevelCollectedGold = _unpaidSpawners = _doubleTapCountToSkip = _tripleTapCountToSkip = 0;
}

void LevelEnd::DecreaseMoveCountByOne(bool canFireLast5MoveFlag, DiffReason reason, DiffReasonAction action) {
  Level& level = CurrentLevel();
  const bool isTester = BoardSettings::GetTesterMoveActiveStatus();
  // Testers gain a move instead of losing one, and they get no warnings below.
  const int delta = isTester ? 1 : -1;
  const DiffInfo diff{reason, action, level.id, GlobalSaveData::_level};
  level.ChangeRemainingMoveCount(delta, &diff, false);
  Signals::Get<MoveCountUpdated>().Dispatch(delta);
  if (isTester || !canFireLast5MoveFlag) return;

  constexpr int panicCount = 3;  // used when the last-moves warning is off
  const int left = level.RemainingMoveCount(), warningCount = LastMovesWarning(level.difficulty);
  // Both tests ask for equality, so each reaction comes on one exact count. With a warning count
  // of 5, flag and panic come at 5 moves left; with 0, only the panic comes, at 3. The test
  // against 0 keeps a switched-off warning from firing on the last move.
  if (left == warningCount && left != 0) {
    Signals::Get<ShowLast5MoveFlagRequestSignal>().Dispatch();
    Signals::Get<RequestInGameCharacterPanicAnimation>().Dispatch();
  } else if (warningCount == 0 && left == panicCount) {
    Signals::Get<RequestInGameCharacterPanicAnimation>().Dispatch();
  }
}

bool LevelEnd::IsBonusLevelQuit() const {
  const auto* bonus = dynamic_cast<const BonusLevel*>(&CurrentLevel());
  return bonus && bonus->IsPrematureQuitting();
}

// The kinds are drawn when the level is won, not when the pieces are converted, because the gold
// for the moves depends on them and is fixed before the show starts.
void LevelEnd::UpdateLevelEndRandomSpecialPieceList(int amount) {
  constexpr PieceType kinds[] = {PieceType::RocketHorizontal, PieceType::RocketVertical, PieceType::Bomb};
  _levelEndRandomSpecialPieceList.clear();
  for (int i = 0; i < amount; ++i) _levelEndRandomSpecialPieceList.push_back(kinds[Engine::Random().Range(0, 3)]);
}

// Adds up what the whole show would pay. Propellers still to be generated count with all their
// projectiles, and each unpaid spawner counts as one more hit: 2 propellers of 3 projectiles and 1
// spawner make 7 paid hits. A bonus level that was quit pays the default gold alone.
int LevelEnd::GetSkipGoldGainAmount() const {
  const int gold = LevelManager::Instance()->GetDefaultGoldGainOnLevel();
  if (IsBonusLevelQuit()) return gold;
  return gold +
         BoardUtils::GetRemainingMovesGoldAmount(_board.MoveLeftCountOnMissionCompleted,
                                                 _levelEndRandomSpecialPieceList) +
         BoardUtils::GetRemainingSpecialsGoldAmount() +
         (PropellerSpawnController::GetNumberOfGeneratablePropellerCount() *
              PropellerConfiguration::SinglePropeller.ProjectileCount +
          _unpaidSpawners) *
             RemoteConfigs::PropellerGoldGainPerHit;
}

float LevelEnd::BeginCelebration() {
  const float flight = BoardHud::Current().MissionFlightTimeLeft();
  const float delay = flight + AnnouncementDelay;
  // With pieces still flying for 1 s, the win is announced after 1.75 s and a skip is possible
  // after 2.15 s.
  _tapToSkipEnableTime = Time::Now() + delay + SkipDelay;
  const auto cheer = [] { Signals::Get<RequestCharacterInGameAnimation>().Dispatch(CharacterInGameSpineType::Win); };
  // With nothing in flight the cheer starts at once; otherwise it waits for the last piece to
  // arrive.
  if (flight < 1e-5f)
    cheer();
  else
    Game::Common::Utils::DelayedCall(flight, Action<>(this, cheer), LevelManager::LevelUniqueId, false);
  return delay;
}

void LevelEnd::MissionComplete(int specialPieceCount) {
  Level& level = CurrentLevel();
  level.SetRemainingMoveCountBeforeMissionComplete();
  _levelNumber = GlobalSaveData::_level;  // a win raises it
  _board.IsActive = false;
  // Has to be set before the next steps, since the list of kinds, HasNothingToFire and the gold
  // all read it. A bonus level converts no moves.
  _board.MoveLeftCountOnMissionCompleted = level.IsBonus() ? 0 : level.RemainingMoveCount();
  UpdateLevelEndRandomSpecialPieceList(_board.MoveLeftCountOnMissionCompleted);
  // Has to precede the gold calculation, which includes the spawners. When nothing will be fired,
  // no spawner is counted.
  if (!HasNothingToFire(specialPieceCount))
    _unpaidSpawners = BoardUtils::GetItemCountByItemId(static_cast<int>(ObstacleType::PropellerSpawner));
  const int gold = GetSkipGoldGainAmount();
  level.SetLevelEndingGoldAmount(gold);
  LevelManager::SetLastWonLevelGoldGain(gold);
  LevelManager::SetLastWonLevelStarGain(MetaSceneManager::CanEarnStar());
  _board.LevelTime = static_cast<float>(Time::Now() - _board.LevelStartTime);

  Signals::Get<MissionCompleted>().Dispatch();
  const float delay = BeginCelebration();
  _board.ChangeBoardState(BoardState::MissionCompleted, delay);
  // With nothing in flight, delay is 0.75 s and the next step comes after 3.25 s.
  ScheduleNextStep(delay + CelebrationDuration, specialPieceCount);
  Signals::Get<LevelFinished>().Dispatch(true);
}

bool LevelEnd::HasNothingToFire(int specialPieceCount) const {
  return _board.MoveLeftCountOnMissionCompleted == 0 && specialPieceCount == 0 &&
         PropellerSpawnController::GetNumberOfGeneratablePropellerCount() == 0;
}

void LevelEnd::ScheduleNextStep(float delay, int specialPieceCount) {
  const Action<> succeed(this, [this] { _board.ChangeBoardState(BoardState::GameSuccess); });
  const bool isTester = BoardSettings::GetTesterMoveActiveStatus();
  // The order of the cases matters: ApsStatus::isActive drops the delay entirely, even for a
  // tester, who otherwise waits 3 s longer. These cases skip the conversion and use unscaled time.
  if (isTester || HasNothingToFire(specialPieceCount) || ApsStatus::isActive)
    _missionCompleteDelayedCall =
        Tweens::Call(ApsStatus::isActive ? 0 : delay + (isTester ? TesterPause : 0), succeed).SetUnscaled();
  else if (RemoteConfigs::EndLevelCoinState == 2 || IsBonusLevelQuit())
    _missionCompleteDelayedCall = Tweens::Call(delay, succeed);
  else
    _missionCompleteDelayedCall = Tweens::Call(delay, this, &LevelEnd::Convert);
}

void LevelEnd::ConversionHasSettled() {
  if (!_isLevelEndFireTweenKilled) return;  // more special pieces are still to be fired
  // A new round sets the flag back to false, so this method goes no further until that round has
  // ended too.
  if (FireUncoveredSpecialPieces()) return;
  _pieceChangeAndFireDelayedCall.clear();
  ShowGoldOfUnpaidSpawners();
  AddExtraGold(false);
  _board.ChangeBoardState(BoardState::GameSuccess, 1);
}

// Nothing has hit them.
void LevelEnd::ShowGoldOfUnpaidSpawners() {
  // TakeSpawnerGold has to come last in the condition, because it lowers the counter; it may run
  // only for a cell that really holds a spawner.
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (cell->Cell && cell->Cell->ItemId() == static_cast<int>(ObstacleType::PropellerSpawner) && TakeSpawnerGold())
      Signals::Get<SpecialPieceExplodedInMissionCompletedConversionState>().Dispatch(
          cell->Location().x, PieceType::Propeller, cell->Cell->GetTransform().Position());
}

void LevelEnd::OnBonusLevelCoinCollected(Vec3, bool isPlayingWithAnim) {
  // Coins count only during the conversion. Whatever the level yielded earlier is not extra gold.
  if (_board.BoardState == BoardState::MissionCompletedPieceConversion && isPlayingWithAnim) ++_bonusLevelCollectedGold;
}

// Only the difference is collected, while the stored totals are raised to the new sum: with 40
// gold at the win and 6 extra, the level ends at 46 and the request is for 6. A skip of a bonus
// level also adds the gold that the rest of the show is simulated to yield.
void LevelEnd::AddExtraGold(bool isLevelEndSkipped) {
  Level& level = CurrentLevel();
  if (IsBonusLevelQuit()) return;
  int extra = _bonusLevelCollectedGold;
  if (level.IsBonus() && isLevelEndSkipped) extra += BoardUtils::SimulateExtraGoldForBonusLevelSkip();
  if (extra == 0) return;
  level.SetLevelEndingGoldAmount(level.GetLevelEndingGoldAmount() + extra);
  LevelManager::SetLastWonLevelGoldGain(level.GetLevelEndingGoldAmount());
  Signals::Get<RequestGoldWidgetUseHistory>().Dispatch();
  // Uses the level number saved in MissionComplete, as the current one may already belong to the
  // next level.
  const DiffInfo diff{DiffReason::level_end, DiffReasonAction::complete_level, level.id, _levelNumber};
  Signals::Get<RequestCollectGold>().Dispatch(extra, diff, true);
  Signals::Get<WonLevelYieldedMoreGold>().Dispatch(extra);
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
}

void LevelEnd::LevelFinishedSkipControl() {
  const BoardState state = _board.BoardState;
  if ((state != BoardState::MissionCompleted && state != BoardState::MissionCompletedPieceConversion) ||
      Time::Now() <= _tapToSkipEnableTime || RemoteConfigs::EndLevelCoinState != 0 ||
      GlobalSaveData::_level <= RemoteConfigs::TapToSkipActivationLevel)
    return;
  // This runs each frame, but the exchange lets the panel be requested only once per level.
  if (!std::exchange(_isTapToSkipSignalSent, true)) Signals::Get<BoardManagerRequestTapToSkipPanel>().Dispatch();
  if (!IsSkipWanted()) return;
  // Set before the steps are stopped, so that a propeller callback arriving later sees the skip
  // and starts no conversion.
  _board.IsSkipActionTaken = true;
  Stop();
  AddExtraGold(true);
  _board.ChangeBoardState(BoardState::GameSuccess);
}

bool LevelEnd::IsSkipWanted() {
  if (!InputHandler::GetMouseButtonDown()) return false;
  // Counts below 2 mean a single tap, 2 a double tap, and anything above a triple tap.
  if (RemoteConfigs::TapToSkipTapCount < 2) return true;
  return RemoteConfigs::TapToSkipTapCount == 2 ? CheckDoubleTap(TapInterval) : CheckTripleTap(TapInterval);
}

bool LevelEnd::CheckDoubleTap(float timeInterval) {
  // A tap that comes too late becomes the first of a new pair. With an interval of 0.5 s, taps at
  // 0, 0.7 and 1.0 succeed on the third, which is 0.3 s after the second.
  if (_doubleTapCountToSkip == 1 && Time::Now() < _firstTapTime + timeInterval) {
    _doubleTapCountToSkip = 0;
    return true;
  }
  _doubleTapCountToSkip = 1;
  _firstTapTime = Time::Now();
  return false;
}

bool LevelEnd::CheckTripleTap(float timeInterval) {
  const double now = Time::Now();
  // All three taps have to fit into one interval, measured from the first.
  if (_tripleTapCountToSkip == 2) {
    if (now < _firstTapTime + timeInterval) {
      _tripleTapCountToSkip = 0;
      return true;
    }
    // A late third tap moves the window on by one tap, and the count stays at 2. With 0.5 s, taps
    // at 0, 0.3 and 0.6 fail, but the window now starts at 0.3, so a tap at 0.7 succeeds.
    _firstTapTime = std::exchange(_secondTapTime, now);
    return false;
  }
  (_tripleTapCountToSkip == 0 ? _firstTapTime : _secondTapTime) = now;
  ++_tripleTapCountToSkip;
  return false;
}

bool LevelEnd::IsFixed(const Piece& piece) const {
  return std::find(_fixedSpecialPiecesOnLevelEnd.begin(), _fixedSpecialPiecesOnLevelEnd.end(), &piece) !=
         _fixedSpecialPiecesOnLevelEnd.end();
}

// A pooled piece has to leave the list, or IsFixed would go on reporting it as waiting to be
// fired.
void LevelEnd::HandlePieceSentToPool(const Ref<Piece>& piece) { std::erase(_fixedSpecialPiecesOnLevelEnd, piece); }
