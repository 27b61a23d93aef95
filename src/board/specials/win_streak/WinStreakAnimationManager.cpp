/*
 * Turns the player's win streak into special pieces on the board. Play picks the free cells and
 * the gifts, and either puts the whole thing off once or hands both lists to DriveCaravan, which
 * shows the caravan and schedules one LaunchGift per gift. Gift i, cell i and caravan slot i
 * belong together throughout. The landing of the last gift restores the time scale, resets the
 * manager and calls the caller back.
 */
#include "board/specials/win_streak/WinStreakAnimationManager.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/effects/skeletons/SpineTypes.h"
#include "board/effects/skeletons/WinStreakSpineController.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSearches.h"
#include "board/grid/BoardSettings.h"
#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/ApsStatus.h"
#include "board/pool/PoolManager.h"
#include "board/specials/SpecialsUtils.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/audio/AudioManager.h"
#include "player/BoosterUtils.h"
#include "player/GlobalSaveData.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(WinStreakGift);
ENGINE_COMPONENT(WinStreakAnimationManager);

using namespace SpecialsUtils;
namespace Tweens = Engine::Tweens;

namespace {

constexpr Vec3 CaravanPosition{4, 5, 0};
constexpr float DepartureSoundDelay = 2.5f;
constexpr float RiseDuration = 0.45f, FallDuration = 0.55f;
constexpr float PeakScale = 3.16f, LandingScale = 2;
constexpr float LeastSidewaysArc = 0.1f;

// The codes are those of the remote reward lists.
PieceType GiftOfCode(int code) {
  switch (code) {
    case 1: return PieceType::Propeller;
    case 2: return BoardUtils::GetRandomRocketType();
    case 3: return PieceType::Bomb;
    case 4: {
      const PieceType blaster = BoardUtils::GetColorBlasterTypeWithMaxPieceWeight(true);
      Board().AddCbTypeToPlacedBoosterColorBlasterTypes(blaster);
      return blaster;
    }
    default: return PieceType::None;
  }
}

// A propeller matches none of these checks, so it isn't reported.
void ReportGiftUsed(PieceType type) {
  if (BoardUtils::IsAnyRocketPieceType(type)) TallymetricEventHelper::SetBoosterUsed(BoosterType::Rocket);
  if (type == PieceType::Bomb) TallymetricEventHelper::SetBoosterUsed(BoosterType::Bomb);
  if (BoardUtils::IsAnyColorBlasterPieceType(type)) TallymetricEventHelper::SetBoosterUsed(BoosterType::ColorBlaster);
}

// The gift swings out to the side opposite its target.
Vec3 PeakOfArcTo(Vec3 end) {
  Engine::RandomSource& random = Engine::VisualRandom();
  float x = -0.5f * end.x;
  // A target near the middle would give an almost straight flight, so the swing gets a least
  // width. A target at x = 3 peaks at -1.5; one at 0.1 would peak at -0.05 and gets a random value
  // between -0.2 and -0.1 instead.
  if (std::abs(x) < LeastSidewaysArc) x = (x < 0 ? -1.0f : 1.0f) * random.Range(LeastSidewaysArc, 2 * LeastSidewaysArc);
  return {x, random.Range(2.5f, 4.0f), end.z};
}

// Ends the speed that DriveCaravan set. While ApsStatus is active, both use its time scale, so
// nothing is sped up or slowed down in between.
void RestoreTimeScale() { Time::SetScale(ApsStatus::isActive ? ApsStatus::timeScale : 1); }

}  // namespace

void WinStreakGift::UpdateWinStreakSprite(PieceType pieceType) {
  // Gifts are reused, and DisableVisual switched the renderer off at the last landing.
  spriteRenderer->SetOn(true);
  const auto& sprites = MetaManager::ItemIdsToSpritesDict();
  // A type without an entry in the dictionary leaves the renderer's present sprite in place.
  if (BoardUtils::IsAnyColorBlasterPieceType(pieceType) && IsDoubleColorBlasterLevel())
    spriteRenderer->sprite = doubleColorBlasterSprite;
  else if (const auto found = sprites.find(static_cast<int>(pieceType)); found != sprites.end())
    spriteRenderer->sprite = found->second;
}

void WinStreakAnimationManager::OnCreated() {
  Singleton::OnCreated();
  // The gifts are made once, inactive, and reused by index. ChooseGifts stops at the same
  // MaxGiftCount, which keeps the index in LaunchGift within this list.
  while (IsInstance() && _winStreakGifts.size() < MaxGiftCount) {
    Object& gift = giftTemplate->GetObject().Copy(&GetObject());
    gift.SetActive(false);
    _winStreakGifts.emplace_back(gift.Get<WinStreakGift>());
  }
}

void WinStreakAnimationManager::Reset() {
  _shouldDelayWinStreakBoosters = false;
  for (const auto& gift : _winStreakGifts) gift->GetObject().SetActive(false);
}

SpinePlayAnimationType WinStreakAnimationManager::GetCorrespondingAnimationType() {
  switch (Game::Common::Utils::GetBoosterWinStreakCount()) {
    case 2: return SpinePlayAnimationType::WinStreak2;
    case 3: return SpinePlayAnimationType::WinStreak3;
    // Also covers counts below 1 and above 3.
    default: return SpinePlayAnimationType::WinStreak1;
  }
}

std::vector<PieceType> WinStreakAnimationManager::ChooseGifts() {
  // The override needs both flags; ApsStatus being active is not enough to replace the saved
  // count.
  const int streak = ApsStatus::isActive && ApsStatus::overrideWinStreakData ? ApsStatus::winStreakCount
                                                                             : GlobalSaveData::_boosterWinStreakCount;
  const std::vector<int> codes = Game::Common::Utils::GetBoosterWinStreakRewardTypes(streak);
  const std::vector<int> counts = Game::Common::Utils::GetBoosterWinStreakRewardCounts(streak);
  std::vector<PieceType> gifts;
  // Codes and counts are parallel lists, and a surplus in the longer one is ignored. Codes {1, 3}
  // with counts {2, 4} give two propellers and three bombs, as the fourth bomb would exceed the
  // limit of five.
  for (std::size_t i = 0; i < std::min(codes.size(), counts.size()); ++i)
    for (int n = 0; n < counts[i] && gifts.size() < MaxGiftCount; ++n) {
      const PieceType gift = GiftOfCode(codes[i]);
      // An unknown code skips the rest of its entry, and the next code is tried.
      if (gift == PieceType::None) break;
      gifts.push_back(gift);
    }
  return gifts;
}

void WinStreakAnimationManager::Play(const Action<>& onComplete) {
  BoardCells cells = BoardUtils::AllBoardCells;
  std::erase_if(cells, [](const Ref<BoardCell>& cell) { return !LevelManager::Instance()->CanPlaceBooster(*cell); });
  // Gift i goes to cell i, so the shuffle is what scatters the gifts.
  Game::Common::Shuffle(cells);
  std::vector<PieceType> gifts = ChooseGifts();

  if (cells.size() < gifts.size()) {
    // The first shortage sets the flag and returns without Reset, which would clear the flag
    // before the caller could read it. On the next call the flag is already set, so the gifts are
    // cut to fit: of five gifts and three cells, the first two gifts go.
    if (!std::exchange(_shouldDelayWinStreakBoosters, true)) return onComplete();
    gifts.erase(gifts.begin(), gifts.end() - static_cast<std::ptrdiff_t>(cells.size()));  // the last are the best
  }
  // Reset comes first, so that the caller finds the flag cleared and the gifts inactive.
  const Action<> finish(this, [this, onComplete] {
    Reset();
    onComplete();
  });
  if (gifts.empty()) return finish();
  BoardUtils::UpdatePossibleBoardCellsForForcedWinStreakAndBoosters(
      gifts, cells, LevelManager::Instance()->CurrentLevel()->forcedWinStreakMetas);
  DriveCaravan(gifts, cells, finish);
}

// Needs at least one gift, and a cell for each. The completion hangs on the last gift, so with an
// empty list neither the callback nor the return to the normal time scale would happen.
void WinStreakAnimationManager::DriveCaravan(const std::vector<PieceType>& gifts, const BoardCells& cells,
                                             const Action<>& onComplete) {
  const auto& constants = ConstantsManager::UIAnimationConstants();
  Time::SetScale(ApsStatus::isActive ? ApsStatus::timeScale : BoardSettings::CaravanSpeedMultiplier);
  AudioManager::Play(Game::Audio::AudioEnum::RowBreaker);
  CallLater(DepartureSoundDelay, [] { AudioManager::Play(Game::Audio::AudioEnum::BoosterRewardCarSecondPhase); });

  WinStreakSpineController& caravan = PoolManager::GetWinStreakSpineController();
  // Kept for LaunchGift, which takes each gift's starting position from the caravan.
  _caravan = caravan;
  caravan.GetTransform().SetPosition(CaravanPosition);
  caravan.SetPieces({});  // those of its last use
  caravan.BasicPlayAnimation(GetCorrespondingAnimationType(), false);
  caravan.PlayWinStreakParticle();
  CallLaterOrAtLevelEnd(constants.winStreakItemDisplayDelay, &caravan, [&caravan, gifts] { caravan.SetPieces(gifts); });
  // This delay has to be longer than that of the last launch, since LaunchGift still uses the
  // caravan.
  CallLaterOrAtLevelEnd(constants.winStreakSentToPoolDelay, &caravan,
                        [&caravan] { PoolManager::ReturnSpineControllerToPool(caravan); });

  const auto onLastLanded = [this, onComplete] {
    CallLater(ConstantsManager::UIAnimationConstants().winStreakCompletePostDelay, this, [onComplete] {
      RestoreTimeScale();
      onComplete();
    });
  };
  for (std::size_t i = 0; i < gifts.size(); ++i) {
    // Each flight takes 0.45 + 0.55 = 1 second, so the gift launched last also lands last, and it
    // alone carries the completion.
    const Action<> onLanded = i + 1 == gifts.size() ? Action<>(this, onLastLanded) : Action<>();
    // The third gift, with i = 2, waits for the initial delay, twice the delay between items and
    // the extra 0.3.
    const float delay = constants.winStreakDistributionInitialDelay +
                        constants.winStreakDistDelayBetweenItems * static_cast<float>(i) +
                        _extraDelayBetweenBoostersAndWinstreak;
    CallLater(delay, cells[i].Get(),
              [this, i, type = gifts[i], cell = cells[i], onLanded] { LaunchGift(i, type, *cell, onLanded); });
  }
}

void WinStreakAnimationManager::LaunchGift(std::size_t index, PieceType type, BoardCell& target,
                                           const Action<>& onLanded) {
  ReportGiftUsed(type);
  WinStreakGift& gift = *_winStreakGifts[index];
  Object& object = gift.GetObject();
  gift.UpdateWinStreakSprite(type);
  object.SetActive(true);
  object.GetTransform().SetPosition(
      UIFrameHelper::GetWorldToUIPosition(_caravan->GetPositionFromItemIndex(static_cast<int>(index))));
  // The gift starts at size zero on its slot while the caravan's own picture of it is hidden, so
  // it seems to grow out of the caravan.
  object.GetTransform().SetLocalScale(0);
  _caravan->HidePieceType(static_cast<int>(index));

  const Action<> convert(&target, [&target, type, onLanded] {
    // The cell may have lost its piece during the flight. Then nothing is converted, but onLanded
    // still has to run, because Play completes through it.
    if (Piece* piece = target.Piece()) {
      piece->PieceTypeIsChangedByBoosters(true);
      piece->ChangeToSpecialPieceTypeWithAnimation(type, {.IsFromWinStreak = true});
    }
    Signals::Get<RequestUpdateHint>().Dispatch();
    onLanded();
  });
  // Just the sprite goes out here; the gift's object stays active until Reset.
  const auto land = [&gift, convert] {
    gift.DisableVisual();
    convert();
  };
  const Vec3 end = UIFrameHelper::GetWorldToUIPosition(PositionOf(target));
  // Each Join runs alongside the Append before it: the gift grows from 0 to 3.16 on its way up,
  // then shrinks to 2 as it falls onto the cell.
  Tweens::NewSequence()
      .Append(Tweens::Move(object, PeakOfArcTo(end), RiseDuration).SetEase(Engine::Ease::OutSine))
      .Join(Tweens::Scale(object, PeakScale, RiseDuration).SetEase(Engine::Ease::Linear))
      .Append(Tweens::Move(object, end, FallDuration).SetEase(Engine::Ease::InSine))
      .Join(Tweens::Scale(object, LandingScale, FallDuration).SetEase(Engine::Ease::InSine))
      .OnComplete(&gift, land)
      .SetId(LevelManager::LevelUniqueId);
}
