#pragma once
#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/base/OrderedMap.h"
#include "sdk/core/analytics/records/Word.h"

namespace TallymetricHelper::Events {
enum class LinkGameType { Event, Normal, Bonus, ConnectTheDots };
enum class Buff { DoubleWindmill, TriplePlane };
}  // namespace TallymetricHelper::Events

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {
template <>
inline constexpr WordList WordsOf<LevelJoinType>{"Cannot marshal type LevelJoinType",
                                                 {"new_game", "new_level", "restart"}};
template <>
inline constexpr WordList WordsOf<ResultStatus>{"Cannot marshal type ResultStatus",
                                                {"complete", "fail", "not_complete", "skip"}};
template <>
inline constexpr WordList WordsOf<TallymetricHelper::Events::LinkGameType>{
    "Cannot marshal type LinkGameType", {"event", "normal", "bonus", "connect_the_dots"}};
template <>
inline constexpr WordList WordsOf<TallymetricHelper::Events::Buff>{"Cannot marshal type Buff",
                                                                   {"double_windmill", "triple_plane"}};
}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data

namespace TallymetricHelper::Events {

using namespace TallymetricData;

// A value check: every key of the map starts with the prefix. Its error carries no path.
template <const char* const& Prefix>
const char* DictionaryKeyCheckConverter(const Engine::JsonValue& map) {
  if (std::ranges::all_of(map.Object(), [](const Engine::JsonMember& entry) { return entry.Name.starts_with(Prefix); }))
    return nullptr;
  throw Engine::JsonError("Cannot marshal type Dictionary<string, object>");
}

// How many links of one length the player made.
struct LinkSize {
  std::int64_t link_count = 0;
  std::int64_t link_size = 0;

  static constexpr Note Notes[] = {{"link_count", Required, IntegerAtLeast<0>},
                                   {"link_size", Required, IntegerAtLeast<2>}};
  BOOST_DESCRIBE_CLASS(LinkSize, (), (link_count, link_size), (), ())
};

// How many links of special pieces had one result, length and shape.
struct SpecialPieceLink {
  std::string end_result;  // the name of a SpecialComboPieceType
  std::int64_t link_count = 0;
  std::int64_t link_size = 0;
  bool is_diagonal_link = false;

  static constexpr Note Notes[] = {{"link_count", Required, IntegerAtLeast<0>},
                                   {"link_size", Required, IntegerAtLeast<2>}};
  BOOST_DESCRIBE_CLASS(SpecialPieceLink, (), (end_result, link_count, link_size, is_diagonal_link), (), ())
};

// The use of one super power in a level.
struct SuperPower {
  std::int64_t spent = 0;
  std::int64_t total_count = 0;  // the stock when the level started

  BOOST_DESCRIBE_CLASS(SuperPower, (), (spent, total_count), (), ())
};

// The use of the three super powers in a level.
struct SuperPowers {
  std::optional<SuperPower> column_breaker;
  std::optional<SuperPower> row_breaker;
  std::optional<SuperPower> tile_breaker;

  static constexpr Note Notes[] = {
      {"column_breaker", OmitIfNull}, {"row_breaker", OmitIfNull}, {"tile_breaker", OmitIfNull}};
  BOOST_DESCRIBE_CLASS(SuperPowers, (), (column_breaker, row_breaker, tile_breaker), (), ())
};

// The stock and use of one pre-level booster or boost.
struct Booster {
  OptionalText booster_name;
  std::int64_t booster_count = 0;
  bool is_timed = false;
  bool used = false;

  static constexpr Note Notes[] = {{"booster_name", OmitIfNull}};
  BOOST_DESCRIBE_CLASS(Booster, (), (booster_name, booster_count, is_timed, used), (), ())
};

// The boosters of a level. A locked booster has no entry.
struct Boosters {
  std::optional<Booster> booster_1;  // rocket
  std::optional<Booster> booster_2;  // bomb
  std::optional<Booster> booster_3;  // colour blaster
  std::optional<Booster> booster_4;  // double rewards

  static constexpr Note Notes[] = {
      {"booster_1", OmitIfNull}, {"booster_2", OmitIfNull}, {"booster_3", OmitIfNull}, {"booster_4", OmitIfNull}};
  BOOST_DESCRIBE_CLASS(Boosters, (), (booster_1, booster_2, booster_3, booster_4), (), ())
};

// How many special pieces of one kind were created, and how many were activated alone.
struct SpecialPiece {
  std::int64_t created = 0;
  std::int64_t used = 0;

  BOOST_DESCRIBE_CLASS(SpecialPiece, (), (created, used), (), ())
};

// The counts of the three kinds of special piece that links create.
struct CreatedSpecialPieces {
  SpecialPiece rocket;
  SpecialPiece bomb;
  SpecialPiece color_blaster;

  BOOST_DESCRIBE_CLASS(CreatedSpecialPieces, (), (rocket, bomb, color_blaster), (), ())
};

// How many items of a target are left on the board with one health value.
struct TargetDetail {
  std::string tier;  // the health, as decimal text
  std::int64_t remaining = 0;

  BOOST_DESCRIBE_CLASS(TargetDetail, (), (tier, remaining), (), ())
};

// The progress of one mission.
struct Target {
  std::string name;
  std::int64_t target = 0;  // the count at the start
  std::int64_t completed = 0;
  std::int64_t remaining = 0;
  std::optional<std::vector<TargetDetail>> detail;

  static constexpr Note Notes[] = {{"detail", OmitIfNull}};
  BOOST_DESCRIBE_CLASS(Target, (), (name, target, completed, remaining, detail), (), ())
};

using TargetSpecs = Engine::OrderedMap<std::string, Target>;

// The event that sums up one played level.
struct KnotwellData : EventRecord {
  KnotwellData(LevelJoinType joinType, std::int64_t linkGameLevel, std::string linkGameLevelId,
               std::string linkGameSessionId, LinkGameType linkGameType, TargetSpecs targetSpecs,
               std::optional<Boosters> boosters, std::optional<SuperPowers> superPowers, bool loseProtection,
               std::optional<std::vector<Word<Buff>>> buffs)
      : EventRecord("link_game", Dependency::Full),
        boosters(std::move(boosters)),
        join_type(joinType),
        link_game_level(linkGameLevel),
        link_game_level_id(std::move(linkGameLevelId)),
        link_game_session_id(std::move(linkGameSessionId)),
        link_game_type(linkGameType),
        super_powers(std::move(superPowers)),
        target_specs(std::move(targetSpecs)),
        lose_protection(loseProtection),
        buffs(std::move(buffs)) {}

  std::optional<Boosters> boosters;
  std::optional<CreatedSpecialPieces> created_special_pieces;
  std::optional<std::int64_t> extension_count;
  bool is_extended = false;
  bool is_plane_filled = false;
  bool is_special_piece_created = false;
  bool is_special_piece_linked = false;
  Word<LevelJoinType> join_type;
  std::int64_t link_game_level;
  std::string link_game_level_id;
  std::int64_t link_game_session_duration = 0;  // seconds
  std::string link_game_session_id;
  Word<LinkGameType> link_game_type;
  std::optional<std::vector<LinkSize>> link_sizes;
  std::optional<SpecialPiece> plane_fulfillment;
  std::int64_t remaining_move_count = 0;
  Word<ResultStatus> result_status;
  std::optional<std::vector<SpecialPieceLink>> special_piece_links;
  std::optional<SuperPowers> super_powers;
  TargetSpecs target_specs;
  std::int64_t total_move_count = 0;  // with the bought moves
  bool lose_protection;
  std::optional<std::vector<Word<Buff>>> buffs;

  static constexpr Note Notes[] = {
      {"boosters", OmitIfNull},
      {"created_special_pieces", OmitIfNull},
      {"extension_count", OmitIfNull},
      {"link_game_level", Required, IntegerAtLeast<1>},
      {"link_game_session_duration", Required, IntegerAtLeast<0>},
      {"link_game_session_id", Required, NonEmptyText},
      {"link_sizes", Required},
      {"plane_fulfillment", OmitIfNull},
      {"remaining_move_count", Required, IntegerAtLeast<0>},
      {"special_piece_links", OmitIfNull},
      {"super_powers", OmitIfNull},
      {"target_specs", Required, DictionaryKeyCheckConverter<TallymetricEventHelper::TargetSpecPrefix>},
      {"total_move_count", Required, IntegerAtLeast<0>},
      {"buffs", OmitIfNull}};
  ANALYTICS_RECORD(KnotwellData, (EventRecord),
                   (boosters, created_special_pieces, extension_count, is_extended, is_plane_filled,
                    is_special_piece_created, is_special_piece_linked, join_type, link_game_level, link_game_level_id,
                    link_game_session_duration, link_game_session_id, link_game_type, link_sizes, plane_fulfillment,
                    remaining_move_count, result_status, special_piece_links, super_powers, target_specs,
                    total_move_count, lose_protection, buffs))
};

}  // namespace TallymetricHelper::Events
