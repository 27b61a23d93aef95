/*
 * Turns the player's boosters into special pieces on free cells and starts the win-streak gifts.
 * PlaceBoosters chooses the types and cells, and Place schedules one delayed change for each
 * booster; Pay follows once the piece has changed. If cells are short at the start of a level, the
 * whole set waits behind _shouldDelayBoosters until BoardSettling calls
 * OnColumnsStabilizedAfterFirstMove. The level goes on through onComplete, so a path that places
 * nothing must still call it.
 */
#include "board/play/BoosterPlacement.h"

#include "board/grid/BoardSearches.h"
#include "board/grid/LinkRules.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/ApsStatus.h"
#include "board/play/BoardManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/win_streak/WinStreakAnimationManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/DebugFlags.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/utils/Extensions.h"
#include "player/GlobalSaveData.h"

using SpecialsUtils::CallLater;

namespace {

// Both members are references, so the static table below shows the current save data and
// configuration.
struct Kind {
  BoosterType Type;
  BoosterData& Data;
  const int& UnlockLevel;
};

// The positions must agree with KindOf and with the values of BoosterType: ChooseBoosters writes
// _isFree by the enum value, and Pay reads it by the index from KindOf.
const std::array<Kind, 3>& Kinds() {
  static const std::array<Kind, 3> kinds{
      {{BoosterType::Rocket, GlobalSaveData::RocketBooster, RemoteConfigs::BoosterRocketUnlockLevel},
       {BoosterType::Bomb, GlobalSaveData::BombBooster, RemoteConfigs::BoosterBombUnlockLevel},
       {BoosterType::ColorBlaster, GlobalSaveData::ColorBlasterBooster,
        RemoteConfigs::BoosterColorBlasterUnlockLevel}}};
  return kinds;
}

std::size_t KindOf(PieceType type) {
  if (BoardUtils::IsAnyRocketPieceType(type)) return 0;
  // Whatever is neither a rocket nor a bomb counts as a color blaster, so only types from
  // ChooseBoosters may be passed.
  return type == PieceType::Bomb ? 1 : 2;
}

bool CannotPlace() {
  return LevelManager::Instance()->CurrentLevel()->IsConnectItems() || DebugFlags::areBoostersDisabled;
}

bool AreGiftsDelayed() {
  const auto& gifts = WinStreakAnimationManager::Instance();
  return gifts && gifts->ShouldDelayWinStreakBoosters();
}

}  // namespace

void BoosterPlacement::Reset() {
  _shouldDelayBoosters = false;
  if (const auto& gifts = WinStreakAnimationManager::Instance()) gifts->Reset();
}

bool BoosterPlacement::AreAnyDelayed() const { return _shouldDelayBoosters || AreGiftsDelayed(); }

// Besides choosing, this fills _isFree for Pay and records the color blaster type on the board.
std::vector<PieceType> BoosterPlacement::ChooseBoosters() {
  std::vector<PieceType> types;
  for (const Kind& kind : Kinds()) {
    const auto index = static_cast<std::size_t>(kind.Type);
    const bool isTimed =
        ApsStatus::isActive && ApsStatus::overrideBoosters ? ApsStatus::boosters[index] : kind.Data.isUnlimitedInLevel;
    // A locked booster is left out even if it is timed; an unlocked one has to be timed or
    // selected.
    if (!kind.Data.isUnlocked || (!isTimed && !kind.Data.isSelected)) continue;
    // With FreeBoostersAtUnlock, a booster whose unlock level is 9 costs nothing while level 9 is
    // played.
    _isFree[index] = isTimed || (RemoteConfigs::FreeBoostersAtUnlock && GlobalSaveData::_level == kind.UnlockLevel);
    if (kind.Type == BoosterType::Rocket) {
      types.push_back(BoardUtils::GetRandomRocketType());
    } else if (kind.Type == BoosterType::Bomb) {
      types.push_back(PieceType::Bomb);
    } else {
      types.push_back(BoardUtils::GetColorBlasterTypeWithMaxPieceWeight());
      _board.AddCbTypeToPlacedBoosterColorBlasterTypes(types.back());
    }
  }
  return types;
}

BoardCells BoosterPlacement::GetShuffledFreeCells() const {
  BoardCells cells;
  for (const auto& column : _board.columnManagers)
    for (int row = 0; row < column->BoardCellCount(); ++row)
      if (LevelManager::Instance()->CanPlaceBooster(column->GetBoardCell(row)))
        cells.emplace_back(column->GetBoardCell(row));
  // The order is random, so taking cells from the front gives a random choice.
  Brivanta::Utility::GenericUtilities::Extensions::Shuffle(cells);
  return cells;
}

void BoosterPlacement::PlaceBoosters(const Action<>& onComplete) {
  if (CannotPlace()) return onComplete();
  std::vector<PieceType> types = ChooseBoosters();
  if (ErrorReport::IsActiveTest || types.empty()) return onComplete();
  _board.ChangeBoardState(BoardState::BoosterDistribution);

  BoardCells cells = GetShuffledFreeCells();
  if (cells.size() < types.size()) {
    // The first shortage holds back all the boosters, even if some would fit. The second attempt,
    // after the first move, places as many as it can.
    if (!_shouldDelayBoosters) {
      onComplete();
      _shouldDelayBoosters = true;
      return;
    }
    if (cells.empty()) return onComplete();
    // Drops types from the front: with three types and two cells the first one goes and the last
    // two are placed. A dropped booster is not paid for.
    types.erase(types.begin(), types.end() - static_cast<std::ptrdiff_t>(cells.size()));
  }
  BoardUtils::UpdatePossibleBoardCellsForForcedWinStreakAndBoosters(
      types, cells, LevelManager::Instance()->CurrentLevel()->forcedBoosterMetas);
  Place(cells, types, onComplete);
}

void BoosterPlacement::Place(const BoardCells& cells, const std::vector<PieceType>& types, const Action<>& onComplete) {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  for (std::size_t i = 0; i < types.size(); ++i) {
    // Captures the cell, the type and the callback by value, because the parameters are gone when
    // the delayed call runs.
    const auto place = [this, cell = cells[i], type = types[i], isLast = i + 1 == types.size(), onComplete] {
      PlaceOne(*cell, type);
      if (isLast) CallLater(ConstantsManager::ParticleConstants().boosterDistDelayBetweenBoosters, onComplete);
    };
    CallLater(constants.boosterDistInitialDelay + static_cast<float>(i) * constants.boosterDistDelayBetweenBoosters,
              Action<>(this, place));
  }
}

void BoosterPlacement::PlaceOne(const BoardCell& cell, PieceType type) {
  Piece* piece = cell.Piece();
  // If the cell has lost its piece by now, the booster is neither placed nor paid for.
  if (!piece) return;
  piece->PieceTypeIsChangedByBoosters(false);
  const auto onChanged = [this, type] {
    Signals::Get<RequestUpdateHint>().Dispatch();
    Pay(type);
  };
  piece->ChangeToSpecialPieceTypeWithAnimation(type, {.IsFromBooster = true}, Action<>(this, onChanged));
}

void BoosterPlacement::Pay(PieceType type) const {
  const DiffInfo diff{DiffReason::level_start, DiffReasonAction::use_booster,
                      LevelManager::Instance()->CurrentLevel()->id, GlobalSaveData::_level};
  const std::size_t kind = KindOf(type);
  // A free use is only reported; the player's stock goes down by 1 just for the others.
  if (_isFree[kind])
    Kinds()[kind].Data.SendDiffEventForTimedBoosterUsage(diff);
  else
    Kinds()[kind].Data.DecreaseBoosterCount(1, diff, true);
}

void BoosterPlacement::PlaceWinStreakBoosters(const Action<>& onComplete) {
  if (CannotPlace()) return onComplete();
  // The override skips the tests of the streak, the unlock level and the error report, but not
  // CannotPlace.
  const bool isForced = ApsStatus::isActive && ApsStatus::overrideWinStreakData;
  if (!isForced && (ErrorReport::IsActiveTest || GlobalSaveData::_boosterWinStreakCount <= 0 ||
                    GlobalSaveData::_level < RemoteConfigs::WinStreakUnlockLevel))
    return onComplete();
  _board.ChangeBoardState(BoardState::BoosterDistribution);
  WinStreakAnimationManager::Instance()->Play(onComplete);
}

void BoosterPlacement::OnColumnsStabilizedAfterFirstMove() {
  const auto giveControl = [this] { _board.Settling.TryGeneratingPropeller(BoardState::UserControl); };
  const auto placeGifts = [this, giveControl] {
    // Cleared only after PlaceBoosters has finished, because it reads the flag to tell the second
    // attempt from the first. Clearing it earlier would make a shortage delay the boosters again.
    _shouldDelayBoosters = false;
    if (AreGiftsDelayed())
      PlaceWinStreakBoosters(Action<>(this, giveControl));
    else
      giveControl();
  };
  if (_shouldDelayBoosters)
    PlaceBoosters(Action<>(this, placeGifts));
  else
    placeGifts();
}
