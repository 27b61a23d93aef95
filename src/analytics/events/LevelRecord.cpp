// The operations of TallymetricEventHelper that collect and send the statistics of one level.
#include "analytics/TallymetricEventHelper.h"
#include "analytics/events/KnotwellData.h"
#include "analytics/events/MissionTargets.h"
#include "board/grid/LinkRules.h"
#include "board/level/LevelManager.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "engine/data/Bytes.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "foundation/enums/EnumExtensions.h"
#include "foundation/managers/StaticReset.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"

using namespace TallymetricHelper::Events;

namespace {

// Stands in for the saved level number in the level record and in level events while the player is
// in the endless league, because ReportedLevelNumber feeds both.
constexpr int EndlessLeagueLevelNumber = 9999;

// The record of the level being played, with the values that go into it when it is sent.
struct PlayedLevel {
  KnotwellData Record;
  double StartTime = Time::Now();
  int ExtraMoveCount = 0;
  std::vector<LinkSize> Links;  // both lists are in the order of first occurrence
  std::vector<SpecialPieceLink> SpecialLinks;
};
// Empty until CreateKnotwellData runs. The functions that add to or send the record check it first
// and do nothing without one. Sending does not clear it; the next CreateKnotwellData replaces it
// and the static reset empties it.
std::optional<PlayedLevel> played;
const StaticReset PlayedLevelReset([] { played.reset(); });

int ReportedLevelNumber() {
  return EndlessLeagueManager::IsInEndlessLeague() ? EndlessLeagueLevelNumber : GlobalSaveData::_level;
}

Boosters CreateBoostersData() {
  // A locked booster gives an empty entry, which is why SetBoosterUsed tests an entry before
  // marking it. The order in the returned list must agree with SetBoosterUsed: rocket is
  // booster_1, bomb booster_2 and colour blaster booster_3.
  const auto entry = [](const char* name, const BoosterData& booster) -> std::optional<Booster> {
    if (!booster.isUnlocked) return {};
    return Booster{name, booster.boosterCount, booster.isUnlimitedInLevel, false};
  };
  return {entry("rocket", GlobalSaveData::RocketBooster), entry("bomb", GlobalSaveData::BombBooster),
          entry("color_blaster", GlobalSaveData::ColorBlasterBooster)};
}

// The three entries are filled whatever the player owns, so UseSuperPower can dereference them
// without a check. The counts are those at the start of the level.
SuperPowers CreateSuperPowersData() {
  const auto entry = [](SuperPowerType type) { return SuperPower{0, SuperPowerSaveData::GetSuperPowerCount(type)}; };
  return {entry(SuperPowerType::ColumnBreaker), entry(SuperPowerType::RowBreaker), entry(SuperPowerType::TileBreaker)};
}

// Read once, when the record is created, so an event that starts or ends during the level does not
// change the list. Either manager may have no instance, hence the null tests before GetIsActive.
std::vector<Word<Buff>> ActiveBuffs() {
  std::vector<Word<Buff>> buffs;
  if (const auto& blasters = DoubleColorBlasterEventManager::Instance(); blasters && blasters->GetIsActive())
    buffs.push_back(Buff::DoubleWindmill);
  if (const auto& planes = TriplePlaneEventManager::Instance(); planes && planes->GetIsActive())
    buffs.push_back(Buff::TriplePlane);
  return buffs;
}

LinkGameType GameTypeOf(const Level& level) {
  switch (level.difficulty) {
    case LevelDifficulty::B: return LinkGameType::Bonus;
    case LevelDifficulty::CI: return LinkGameType::ConnectTheDots;
    default: return LinkGameType::Normal;
  }
}

// Keeps an optional part of the record absent until something happens that belongs in it. A
// missing number starts at 0, so the first increment through the returned reference gives 1.
template <class Block>
Block& CreateIfAbsent(std::optional<Block>& block) {
  return block ? *block : block.emplace();
}

// Null for a piece that is not a rocket, bomb or colour blaster.
SpecialPiece* SpecialPieceCounts(PieceType type) {
  // The caller must have checked that a level record exists. The block is created before the type
  // is examined, so it is present afterwards even when the result is null.
  CreatedSpecialPieces& pieces = CreateIfAbsent(played->Record.created_special_pieces);
  // Both rocket directions share one pair of counts.
  if (type == PieceType::RocketVertical || type == PieceType::RocketHorizontal) return &pieces.rocket;
  if (type == PieceType::Bomb) return &pieces.bomb;
  return BoardUtils::IsAnyColorBlasterPieceType(type) ? &pieces.color_blaster : nullptr;
}

void LogNoSpecialPiece(PieceType type) { Log::Error("{0} is not a special piece", Engine::EnumName(type)); }

}  // namespace

void TallymetricEventHelper::CreateKnotwellData(LevelJoinType joinType, const Level& currentLevel) {
  // Assigning a new PlayedLevel drops the previous record whole. The members not listed take their
  // defaults, so the start time is now, the extra moves are 0 and both link lists are empty.
  played = PlayedLevel{KnotwellData(joinType, ReportedLevelNumber(), currentLevel.id, Engine::RandomUuid(),
                                    GameTypeOf(currentLevel), CreateTargetSpecsDict(currentLevel), CreateBoostersData(),
                                    CreateSuperPowersData(), currentLevel.IsLoseProtectionActivated(), ActiveBuffs())};
}

void TallymetricEventHelper::AddCompletedTarget(int targetId) {
  // TargetOfItem adds a missing entry, so an item that no mission asks for gets an entry of its
  // own here.
  if (played) ++TargetOfItem(played->Record.target_specs, targetId).completed;
}

void TallymetricEventHelper::UseSuperPower(SuperPowerType type) {
  if (!played) return;
  SuperPowers& powers = *played->Record.super_powers;
  if (type == SuperPowerType::TileBreaker) ++powers.tile_breaker->spent;
  if (type == SuperPowerType::RowBreaker) ++powers.row_breaker->spent;
  if (type == SuperPowerType::ColumnBreaker) ++powers.column_breaker->spent;
}

void TallymetricEventHelper::AddLink(int linkSize) {
  if (!played) return;
  // Links are grouped by size. Links of 4, 6 and 4 pieces leave two entries: size 4 with a count
  // of 2, then size 6 with a count of 1.
  const auto found = std::ranges::find(played->Links, linkSize, &LinkSize::link_size);
  if (found != played->Links.end())
    ++found->link_count;
  else
    played->Links.push_back({1, linkSize});
}

void TallymetricEventHelper::AddSpecialLink(Game::SpecialPiece::SpecialComboPieceType combo, int linkSize,
                                            bool isDiagonalLink) {
  if (!played) return;
  played->Record.is_special_piece_linked = true;
  const std::string& name = ToStringFast(combo);
  // Name, size and direction together identify an entry. The same combination made with 5 pieces
  // once straight and once diagonally gives two entries with a count of 1, not one with 2.
  const auto found = std::ranges::find_if(played->SpecialLinks, [&](const SpecialPieceLink& link) {
    return link.end_result == name && link.link_size == linkSize && link.is_diagonal_link == isDiagonalLink;
  });
  if (found != played->SpecialLinks.end())
    ++found->link_count;
  else
    played->SpecialLinks.push_back({name, 1, linkSize, isDiagonalLink});
}

void TallymetricEventHelper::CreatedSpecialPiece(PieceType type) {
  if (!played) return;
  if (SpecialPiece* counts = SpecialPieceCounts(type)) {
    ++counts->created;
    // Set for counted types alone; a piece that has no counts leaves the flag as it was.
    played->Record.is_special_piece_created = true;
  } else if (PropellerSpawnController::IsMeterUsed()) {  // otherwise links create propellers too
    LogNoSpecialPiece(type);
  }
}

void TallymetricEventHelper::UsedSpecialPiece(PieceType type) {
  if (!played) return;
  // Unlike at creation, a piece without counts is logged here whatever the state of the propeller
  // meter.
  if (SpecialPiece* counts = SpecialPieceCounts(type))
    ++counts->used;
  else
    LogNoSpecialPiece(type);
}

void TallymetricEventHelper::BuyExtraMove(int moveCount) {
  if (!played) return;
  // The record counts purchases while ExtraMoveCount adds up the moves bought. Two purchases of 5
  // moves give an extension count of 2 and 10 extra moves, which SendKnotwellData adds to the
  // level's own moves.
  ++CreateIfAbsent(played->Record.extension_count);
  played->Record.is_extended = true;
  played->ExtraMoveCount += moveCount;
}

void TallymetricEventHelper::CreatePlane() {
  if (!played) return;
  ++CreateIfAbsent(played->Record.plane_fulfillment).created;
  // Creating a plane sets this flag; UsePlane changes its count and leaves the flag alone.
  played->Record.is_plane_filled = true;
}

void TallymetricEventHelper::UsePlane() {
  if (played) ++CreateIfAbsent(played->Record.plane_fulfillment).used;
}

void TallymetricEventHelper::SetBoosterUsed(BoosterType type) {
  if (!played) return;
  Boosters& boosters = *played->Record.boosters;
  if (type == BoosterType::Rocket && boosters.booster_1) boosters.booster_1->used = true;
  if (type == BoosterType::Bomb && boosters.booster_2) boosters.booster_2->used = true;
  if (type == BoosterType::ColorBlaster && boosters.booster_3) boosters.booster_3->used = true;
}

void TallymetricEventHelper::SendKnotwellData(const Level& level, ResultStatus result) {
  if (!played) return;
  KnotwellData& record = played->Record;
  // The cast drops the fraction, so a duration of 92.8 is sent as 92.
  record.link_game_session_duration = static_cast<std::int64_t>(Time::Now() - played->StartTime);
  // With a level maximum of 25 and 10 bought moves the total is 35.
  record.total_move_count = played->ExtraMoveCount + level.maxMoveCount;
  record.result_status = result;
  record.remaining_move_count =
      result == ResultStatus::Complete ? level.RemainingMoveCountBeforeMissionComplete() : level.RemainingMoveCount();
  // The lists are copied, so the played level keeps its own and can still add to them.
  record.link_sizes = played->Links;
  record.special_piece_links = played->SpecialLinks;
  // Must come before the send, because it replaces the remaining counts set at the start of the
  // level with those at its end.
  CompleteTargetSpecs(record.target_specs, level);
  // Checked at the end of the level, unlike the other boosters, which are read at its start. The
  // second value is the remaining time here, where the other boosters have their count.
  if (DoubleRewardsManager::IsDoubleRewardsActive())
    record.boosters->booster_4 =
        Booster{"double_rewards", DoubleRewardsManager::DoubleRewardsRemainingTime(), true, true};
  MarketingSDK::Tallymetric().SendEvent(record);
}

void TallymetricEventHelper::SendLevelEvent(ProgressType progress) {
  // Works without a level record, but needs a current level in LevelManager, since its id is read
  // without a check.
  MarketingSDK::Tallymetric().SendLevelEvent(GlobalSaveData::_previousLevel, ReportedLevelNumber(),
                                             LevelManager::Instance()->CurrentLevel()->id, "", std::nullopt, progress,
                                             "experience");
}
