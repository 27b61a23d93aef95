/*
 * Keeps a point total that buys propellers. Initialize chooses where points come from, either
 * finished links of basic pieces or consumed special pieces; the handlers check whether points may
 * be earned, work out the amount and pass it to Gain. Gain adds it at once, while the signal that
 * updates the display follows after the trail's flight time. The total and the tutorial flag are
 * static, so they outlive a level and depend on the resets registered here.
 */
#include "board/specials/propeller/PropellerSpawnController.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/LinkRules.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/LevelStartHook.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/SuperPowerPanelAnchors.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/tutorials/TutorialSaveData.h"

using namespace SpecialsUtils;

namespace {

constexpr float MeterTrailLifetime = 2;
constexpr float FillSoundFraction = 0.8f;  // of the trail's flight
constexpr float RefillDelay = 0.3f;

const LevelStartHook ResetMeter("propeller meter", LevelStartHook::BeforeBoard, PropellerSpawnController::ResetPoint);
// Clears the values silently, whereas the level hook goes through ResetPoint and also announces
// the empty meter.
const StaticReset propellerMeterReset(&PropellerSpawnController::ResetStaticVariables);

bool IsPropellerTutorialLevel() {
  const auto& levels = LevelManager::Instance();
  // Without a level manager or a current level the answer is no, so the normal spawn score
  // applies.
  return levels && levels->CurrentLevel() && levels->IsCurrentLevelPropellerTutorial();
}

bool CanGainPoints() {
  // Outside the tutorial level, points are earned only once the tutorial has been completed.
  return PropellerSpawnController::IsMeterUsed() &&
         (IsPropellerTutorialLevel() || TutorialSaveData::IsPropellerTutorialCompleted);
}

// What fires at the end of a level earns nothing.
bool IsLevelInPlay() {
  return Board().BoardState == BoardState::UserControl || Board().BoardState == BoardState::Shifting;
}

std::vector<Vec3> PathToMeter(Vec3 from) {
  const ParticleConstants& constants = Timings();
  const Vec3 meter = SuperPowerPanelAnchors::PositionOf(SuperPowerPanelAnchors::PassiveAbilityTransform);
  const Vec3 end = meter + constants.trailEndOffset;
  // The order matters to the cubic path in Gain: the middle point with its two handles, then the
  // end with its two. The start serves as the first handle, and the last offset is added to the
  // end rather than to the meter.
  return {meter + constants.trailMidOffset,        from,
          meter + constants.trailMidHandleBOffset, end,
          meter + constants.trailEndHandleCOffset, end + constants.trailEndHandleDOffset};
}

}  // namespace

void PropellerSpawnController::Initialize() {
  // The two sources exclude each other: with basic fill on, the early return leaves special
  // pieces, combos and the tutorial signal without a listener.
  if (RemoteConfigs::PropellerSpawnBasicFill) {
    Signals::Get<LinkFinishedWithBasicPieces>().AddListener(
        [](int, Vec3 position, int count, const std::vector<Vec2Int>&) {
          OnLinkFinishedWithBasicPieces(position, count);
        });
    return;
  }
  Signals::Get<SpecialPieceConsumed>().AddListener(&OnSpecialPieceConsumed);
  Signals::Get<SpecialComboPiecesConsumed>().AddListener(
      [](const Pieces& pieces, Game::SpecialPiece::SpecialComboPieceType, Vec3 position) {
        OnSpecialComboPiecesConsumed(pieces, position);
      });
  Signals::Get<PropellerTutorialContinueClickedSignal>().AddListener([](Vec2Int) { SpendPropellerPoints(true); });
}

bool PropellerSpawnController::IsMeterUsed() { return RemoteConfigs::PropellerSpawnLinkCount <= 0; }

int PropellerSpawnController::GetPropellerSpawnScore() {
  // At least 1, because the propeller count divides by this score.
  return std::max(
      IsPropellerTutorialLevel() ? RemoteConfigs::PropellerTutorialSpawnScore : RemoteConfigs::PropellerSpawnScore, 1);
}

int PropellerSpawnController::GetNumberOfGeneratablePropellerCount() {
  // The fraction is dropped: 25 points at a score of 10 make 2 propellers.
  return static_cast<int>(_totalGainedPoint) / GetPropellerSpawnScore();
}

int PropellerSpawnController::GetPieceTypePropellerSpawnPoint(const Piece& piece) {
  const PieceType type = piece.GetPieceType();
  if (BoardUtils::IsAnyRocketPieceType(type)) return RemoteConfigs::RocketSpawnPoint;
  if (BoardUtils::IsAnyColorBlasterPieceType(type)) return RemoteConfigs::ColorBlasterSpawnPoint;
  if (type == PieceType::Bomb) return RemoteConfigs::BombSpawnPoint;
  return type == PieceType::Propeller ? RemoteConfigs::PropellerSpawnPoint : 0;
}

void PropellerSpawnController::OnSpecialPieceConsumed(const Ref<Piece>& piece, Vec3 centralSpecialPieceUIPos) {
  if (CanGainPoints() && IsLevelInPlay() && !piece->IsChangedToSpecialFromAnotherSpecial())
    HandlePiecePointGainCalculation({piece}, centralSpecialPieceUIPos);
}

void PropellerSpawnController::OnSpecialComboPiecesConsumed(const Pieces& pieces, Vec3 centralSpecialPieceUIPos) {
  if (CanGainPoints()) HandlePiecePointGainCalculation(pieces, centralSpecialPieceUIPos);
}

void PropellerSpawnController::OnLinkFinishedWithBasicPieces(Vec3 position, int count) {
  if (!CanGainPoints() || !IsLevelInPlay()) return;
  const BoardCell* cell = BoardUtils::TryGetBoardCellFromWorldPosition(position);
  const int step = std::max(RemoteConfigs::BarFillConstant, 1);
  // The multiplier is the count divided by the step, rounded up, so longer links earn more per
  // piece. With a step of 3, 6 pieces give 6 * 2 = 12 points and 7 give 7 * 3 = 21.
  Gain(count * ((count + step - 1) / step), cell ? cell->PositionOnUILayer : position);
}

// The first gain of the tutorial level fills the meter exactly.
void PropellerSpawnController::MakeArrangementForTutorialExtraPointCalculation(int pointsToGain) {
  // This has to run before Gain adds the points: with a score of 10 and a gain of 3 the total is
  // set to 7 and then reaches 10. The level is tested first, so other levels leave the flag alone.
  if (IsPropellerTutorialLevel() && !std::exchange(_propellerTutorialOneTimeFullPointsGiven, true))
    _totalGainedPoint = static_cast<float>(GetPropellerSpawnScore() - pointsToGain);
}

void PropellerSpawnController::HandlePiecePointGainCalculation(const Pieces& pieces, Vec3 from) {
  int points = 0;
  for (const auto& piece : pieces) points += GetPieceTypePropellerSpawnPoint(*piece);
  MakeArrangementForTutorialExtraPointCalculation(points);
  Gain(points, from);
}

// The points count at once; the display follows when the trail arrives.
void PropellerSpawnController::Gain(int points, Vec3 from) {
  _totalGainedPoint += static_cast<float>(points);
  const float duration = Timings().sPieceConsumedParticleDuration;
  if (const PoolManager::Particle trail = PoolManager::GetSpecialPieceConsumedTrailParticle()) {
    // The particle lives at least as long as its flight, so it does not vanish on the way.
    PlayPooledParticle(trail, from, std::max(MeterTrailLifetime, duration));
    Engine::Tweens::Path(trail, PathToMeter(from), duration, Engine::PathShape::Cubic)
        .SetEase(Timings().sPieceConsumedParticleEase)
        .SetId(LevelManager::LevelUniqueId);
  }
  // The sound and the announcement are scheduled even when no trail particle was available.
  CallLater(FillSoundFraction * duration, [] { AudioManager::Play(Game::Audio::AudioEnum::PropellerFill); });
  if (!ErrorReport::IsActiveTest) CallLater(duration, &OnTrailArrived);
}

void PropellerSpawnController::OnTrailArrived() {
  // The glow is optional; the points are announced either way.
  if (_propellerUIOnFillGlow && _propellerUIOnFillGlow->IsEnabled()) _propellerUIOnFillGlow->Play();
  AnnouncePoints();
}

void PropellerSpawnController::AnnouncePoints() {
  // Sends the total as it is now, so with two trails in the air the first arrival already shows
  // both gains.
  Signals::Get<PropellerSpawnPointUpdated>().Dispatch(_totalGainedPoint);
}

// The display drains completely and then refills to what is left.
void PropellerSpawnController::SpendPropellerPoints(bool spendAllPoints) {
  if (ErrorReport::IsActiveTest) return;
  // At a score of 10, a total of 25 leaves 15 and a total of 7 leaves 0, never a negative amount.
  _totalGainedPoint =
      spendAllPoints ? 0 : std::max(_totalGainedPoint - static_cast<float>(GetPropellerSpawnScore()), 0.0f);
  // The zero is only for the display. The real remainder is announced 0.3 seconds later, including
  // anything gained in between.
  Signals::Get<PropellerSpawnPointUpdated>().Dispatch(0);
  CallLater(RefillDelay, &AnnouncePoints);
}

void PropellerSpawnController::ResetStaticVariables() {
  _propellerTutorialOneTimeFullPointsGiven = false;
  _totalGainedPoint = 0;
}

void PropellerSpawnController::ResetPoint() {
  ResetStaticVariables();
  AnnouncePoints();
}

void PropellerSpawnController::FillPropellerScore() {
  // Sets the total instead of adding to it, so the meter holds exactly one propeller whatever was
  // there before.
  _totalGainedPoint = static_cast<float>(GetPropellerSpawnScore());
  AnnouncePoints();
}
