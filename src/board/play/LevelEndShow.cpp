// Converts the remaining moves into special pieces and fires them.
#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardHud.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/SpecialPieceController.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/utils/Extensions.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

using Game::Common::Constants::MissionCompleteSpecialPieceFireDelay;
using Game::Common::Utils::DelayedCall;
namespace Tweens = Engine::Tweens;

namespace {

constexpr float ConversionDelay = 0.375f;
constexpr float ParticleDuration = 2;
constexpr float AppearDuration = 0.25f;

// A curved path from the move counter to the piece.
std::vector<Vec3> WayTo(const BoardCell& boardCell) {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const Vec3 start = BoardHud::Current().MoveCounterPosition(), end = boardCell.PositionOnUILayer;
  // Clamped so that the bend lies between the counter and the piece, never beyond either end.
  const float part = std::clamp(constants.sPieceConversionCatMullDistance, 0.0f, 1.0f);
  const Vec2 ahead = (end - start) * part;
  const float length = Engine::Length(ahead);
  // The unit vector at right angles to the way. A way of no length has no direction, so it gets no
  // bend instead of a division by zero.
  const Vec2 aside = length > 1e-5f ? Vec2(-ahead.y, ahead.x) / length : Vec2();
  // With a way from (0, 0) to (0, 10), a part of 0.5 and a sideways distance of 2, the path bends
  // through (-2, 5).
  return {Vec3(Vec2(start) + ahead + aside * constants.sPieceConversionCatMullPerpDist), end};
}

// Skips the pieces that another effect has already fired. Returns -1 when none is left.
int GetCurrentIndexForLevelEndFire(int currentIndex, const std::vector<Ref<Piece>>& allSpecialPieces) {
  // A start index equal to the size is valid and gives -1. With pieces 2 and 3 already fired, a
  // search from 2 returns 4.
  const auto found = std::find_if(allSpecialPieces.begin() + currentIndex, allSpecialPieces.end(),
                                  [](const Ref<Piece>& piece) { return piece && piece->IsLevelEndSpecialPiece; });
  return found == allSpecialPieces.end() ? -1 : static_cast<int>(found - allSpecialPieces.begin());
}

}  // namespace

void LevelEnd::AddLevelEndStep(const Engine::Tween& step) {
  // Every step has to go through this list, because Stop finds the running steps there when the
  // player skips.
  _pieceChangeAndFireDelayedCall.push_back(step.SetId(LevelManager::LevelUniqueId));
}

void LevelEnd::Convert() {
  _board.ChangeBoardState(BoardState::MissionCompletedPieceConversion);
  const auto convertMoves = [this] {
    // On a skip the propeller generation still calls back, so the conversion has to be refused
    // here.
    if (_board.IsSkipActionTaken) return;
    if (_board.MoveLeftCountOnMissionCompleted < 1)
      FireAllSpecialPieces();
    else
      ChangeBasicPiecesToBoostersAndFire(_board.MoveLeftCountOnMissionCompleted);
  };
  _missionCompleteDelayedCall = Tweens::Call(ConversionDelay, this, [this, convertMoves] {
    // Propellers come first, one after another. The basic pieces are gathered only afterwards, so
    // a cell that has just received its propeller is not converted again.
    _board.Propellers.TryGeneratingPropellerOnLevelEnd(Action<>(this, convertMoves));
  });
  _missionCompleteDelayedCall.SetId(LevelManager::LevelUniqueId);
}

void LevelEnd::ChangeBasicPiecesToBoostersAndFire(int newSpecialPieceCountToConvert) {
  BoardCells cells;
  std::vector<PieceType> kinds = _levelEndRandomSpecialPieceList;
  if (ErrorReport::IsActiveTest) {
    kinds.clear();
    // A replay takes cells and kinds from the record in step with each other. A location off the
    // board is left out of both lists, which keeps their indices matched.
    for (const ErrorReport::PieceChange& change : ErrorReport::ErrorReportJson.pieceChanges)
      if (BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation({change.x, change.y})) {
        cells.emplace_back(cell);
        kinds.push_back(change.specialPieceId);
      }
  } else {
    cells = BoardUtils::GetAllBasicPieceBoardCellsWithoutAnyHidingShield();
    Brivanta::Utility::GenericUtilities::Extensions::Shuffle(cells);
  }
  // There may be fewer free basic pieces than moves: 12 moves and 9 cells give 9 special pieces,
  // and the other 3 moves are not sent.
  const std::size_t count = std::min(static_cast<std::size_t>(newSpecialPieceCountToConvert), cells.size());
  // Without this exit no conversion would be the last one, so nothing would start the firing; an
  // empty list of kinds would also make the modulo below divide by zero.
  if (count == 0 || kinds.empty()) return FireAllSpecialPieces();

  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  // Many moves are sent closer together to keep within the total time. With a delay of 0.1 s and a
  // limit of 1.5 s, 10 moves go every 0.1 s, but 30 go every 0.05 s.
  const float step = std::min(constants.sPieceConversionFireDelay,
                              constants.sPieceConversionMaxTotalFireDelayDuration / static_cast<float>(count));
  for (std::size_t i = 0; i < count; ++i) {
    const auto send = [this, cell = cells[i], kind = kinds[i % kinds.size()], isLast = i + 1 == count] {
      SendMoveTo(cell, kind, isLast);
    };
    AddLevelEndStep(Tweens::Call(step * static_cast<float>(i), this, send).SetUnscaled());
  }
}

void LevelEnd::SendMoveTo(const Ref<BoardCell>& boardCell, PieceType kind, bool isLast) {
  // The counter drops when the move sets out, not when it arrives. Passing false keeps the
  // last-moves warning quiet.
  DecreaseMoveCountByOne(false, DiffReason::level_end, DiffReasonAction::generate_special_piece);
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const float duration = constants.sPieceConversionMoveDuration;
  if (const PoolManager::Particle particle = PoolManager::GetMoveCountToPieceConverseParticle()) {
    particle->GetTransform().SetPosition(BoardHud::Current().MoveCounterPosition());
    AddLevelEndStep(Tweens::Path(particle, WayTo(*boardCell), duration, Engine::PathShape::Smooth, 5)
                        .SetEase(constants.cbParticleAnimationCurve));
    // Also runs on a skip, which would otherwise leave the particle in the air.
    AddLevelEndStep(
        Tweens::Call(ParticleDuration, {}).OnKill(this, [particle] { PoolManager::ReturnParticleToPool(particle); }));
  }
  // Scheduled even if the pool gave no particle, so the conversion never depends on the effect.
  AddLevelEndStep(
      Tweens::Call(duration, this, [this, boardCell, kind, isLast] { ConvertPiece(*boardCell, kind, isLast); }));
}

void LevelEnd::ConvertPiece(const BoardCell& boardCell, PieceType kind, bool isLast) {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  // The piece is looked up on arrival, since the cell may have become empty during the flight.
  if (Piece* piece = boardCell.Piece()) {
    HapticManager::PlayEmphasisHaptic(0.16f, 0.5f, 1, 0);
    AudioManager::Play(Game::Audio::AudioEnum::SpecialPiece);
    if (const auto flash = ParticleManager::GetColorBlasterComboConverterParticle())
      flash->Play(nullptr, piece->GetTransform().Position());
    piece->ChangePieceType(kind, false, false);
    Transform& sprite = piece->GetVisualSpriteTransform();
    sprite.SetLocalScale(0);
    Tweens::Scale(sprite, 1, AppearDuration).SetEase(constants.boosterDistPart2AnimationCurve);
    ErrorReport::AddPieceChange(boardCell.Location(), kind);
  }
  // Stands outside the test for a piece: even if the last cell is empty, the firing has to start,
  // or the level would not end.
  if (isLast)
    AddLevelEndStep(Tweens::Call(constants.sPieceConversionFinalFireDelay, this, &LevelEnd::FireAllSpecialPieces));
}

// The state of one round of firing, shared by the tween's callbacks. Next is where the search for
// a piece resumes; Passed is the time since the last shots.
struct LevelEnd::Firing {
  std::vector<Ref<Piece>> Pieces;
  int Next = 0;
  float Passed = 0;

  int Count() const { return static_cast<int>(Pieces.size()); }
};

void LevelEnd::FireAllSpecialPieces() {
  const std::vector<Ref<Piece>> pieces = BoardUtils::GetAllSpecialPiecesInBoard();
  // The mark tells later rounds which pieces belong to the show. Special pieces without it are not
  // picked up by FireUncoveredSpecialPieces.
  for (const auto& piece : pieces) piece->SetIsLevelEndSpecialPiece(true);
  Fire(pieces);
}

bool LevelEnd::FireUncoveredSpecialPieces() {
  std::vector<Ref<Piece>> pieces = BoardUtils::GetAllSpecialPiecesInBoard();
  std::erase_if(pieces, [](const Ref<Piece>& piece) {
    // A piece that is still covered is left out, so the rounds come to an end even if a shield
    // never opens.
    return !piece->IsLevelEndSpecialPiece || piece->CurrentBoardCell->HasAnyHidingShield();
  });
  if (pieces.empty()) return false;
  Fire(pieces);
  return true;
}

void LevelEnd::Fire(const std::vector<Ref<Piece>>& pieces) {
  _isLevelEndFireTweenKilled = false;
  // Every piece stays in place until its own turn; FireNext releases them one by one.
  _fixedSpecialPiecesOnLevelEnd.insert(_fixedSpecialPiecesOnLevelEnd.end(), pieces.begin(), pieces.end());
  const auto firing = std::make_shared<Firing>();
  firing->Pieces = pieces;

  const auto fire = [this, firing](int count) {
    for (int i = 0; i < count; ++i) FireNext(*firing);
  };
  const auto onUpdate = [this, firing, fire] {
    firing->Passed += Time::Delta();
    if (firing->Passed <= MissionCompleteSpecialPieceFireDelay || _isLevelEndFireTweenKilled ||
        firing->Count() < SpecialPieceController::ActivatedCellCount)
      return;
    // A long frame catches up with several shots: with a delay of 0.1 s and 0.25 s passed, two
    // pieces are fired. The remaining 0.05 s is dropped by the reset below.
    fire(static_cast<int>(firing->Passed / MissionCompleteSpecialPieceFireDelay));
    firing->Passed = 0;
  };
  // Because of the dropped remainders, the time can run out with pieces left, so the rest go at
  // once: with 10 pieces and 8 activated cells, two more shots follow.
  const auto onComplete = [firing, fire] { fire(firing->Count() - SpecialPieceController::ActivatedCellCount); };
  const auto onKill = [this] {
    _isLevelEndFireTweenKilled = true;
    SpecialPieceController::ResetActivatedCellCount();
    // Put off by a zero delay, because the kill can come from the midst of FireNext or Stop.
    DelayedCall(0, Action<>(this, &LevelEnd::CheckConversionSettled), LevelManager::LevelUniqueId, false);
  };
  _fireTween =
      Tweens::Call(static_cast<float>(firing->Count()) * MissionCompleteSpecialPieceFireDelay, this, onComplete)
          .OnUpdate(this, onUpdate)
          .OnKill(this, onKill);
  AddLevelEndStep(_fireTween);
}

void LevelEnd::FireNext(Firing& firing) {
  // Several shots may be asked for in one loop, and an earlier one can have ended the round.
  if (_isLevelEndFireTweenKilled) return;
  const int index = GetCurrentIndexForLevelEndFire(firing.Next, firing.Pieces);
  if (index == -1) return EndFiring();
  firing.Next = index + 1;  // a piece under a cloud ignores the tap and waits until the others have fired
  const Ref<Piece> piece = firing.Pieces[static_cast<std::size_t>(index)];
  std::erase(_fixedSpecialPiecesOnLevelEnd, piece);
  BoardCell& cell = *piece->CurrentBoardCell;
  // The cell stays occupied until the shot is over. The callback frees it before the shift, so
  // that pieces can fall into it.
  cell.OccupyBoardCell(-1);
  // The count is copied because the callback may run after the round's state is gone; it holds no
  // share in it.
  const auto onFired = [this, &cell, count = firing.Count()] {
    cell.FreeBoardCell();
    _board.Shift();
    if (count == SpecialPieceController::ActivatedCellCount) EndFiring();
    // Shots can finish after the round has ended, and each of them may be the last thing the board
    // was waiting for.
    if (_isLevelEndFireTweenKilled) CheckConversionSettled();
  };
  cell.Hit(DamageType::Tap, -1, -1, Action<bool>(&cell, onFired));
}

void LevelEnd::EndFiring() {
  // Set before the kill, so the flag holds even when the tween is no longer running.
  _isLevelEndFireTweenKilled = true;
  _fireTween.Kill();
}

// When nothing falls, no column reports that it has settled, so the check is requested here.
void LevelEnd::CheckConversionSettled() {
  // The delayed check may arrive after a skip has already moved the board on to GameSuccess; then
  // there is nothing left to settle.
  if (_board.BoardState == BoardState::MissionCompletedPieceConversion) _board.CheckForAllColumnsStabilization();
}
