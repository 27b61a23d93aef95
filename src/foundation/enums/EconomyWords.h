/*
 * Supplies the words for a change to the player's inventory: which item, what kind of item, why
 * and through which action. A DiffInfo carries a DiffReason and a DiffReasonAction side by side,
 * so a broad reason such as team can be narrowed by an action such as team_creation. DiffInfo.h
 * declares these two enums in advance with int underneath, so their underlying type must stay int.
 */
#pragma once
#include "engine/base/Describe.h"

// The macro numbers members from 0, so a zero value is unknown here and gold is 2. DiffReason and
// DiffReasonAction have no such neutral member: their zero values are unlock and booster_unlock.
// Inserting a member shifts the numbers of those after it, but not their names.
BOOST_DEFINE_ENUM_CLASS(DiffItemId, unknown, star, gold, health, unlimited_health, rocket_booster, bomb_booster,
                        color_blaster_booster, unlimited_rocket_booster, unlimited_bomb_booster,
                        unlimited_color_blaster_booster, tile_breaker, row_breaker, column_breaker, color_breaker,
                        move_count, double_rewards)

BOOST_DEFINE_ENUM_CLASS(DiffItemType, property, currency)

// Why the player's inventory changed. The member names are sent to analytics.
BOOST_DEFINE_ENUM_CLASS(DiffReason, unlock, progression_event, level_start, level_end, daily_reward, out_of_move,
                        no_more_life, gameplay, game_close, offline_action, rush_event, endless_league,
                        first_level_force_entry, sign_up, store_currency, store_iap, team, meta, leaderboard,
                        game_update, team_progressive, badge_event, piggy_bank, team_battle, winstreak_event,
                        journeypass, welcome_back_gift, milestone_rewards, first_free_play_on, chain_rewards_event,
                        limited_time_offers_event, levelrace_event, rescue_banner, seven_streak_event,
                        multi_bundle_offer_event, health_correction)

BOOST_DEFINE_ENUM_CLASS(DiffReasonAction, booster_unlock, use_booster, complete_level, mission_completed,
                        daily_reward_open, buy, purchase_move_count, fill_life_with_gold, purchase_booster,
                        purchase_super_power, use_super_power, game_close_on_gameplay, level_fail, cooldown_finish,
                        generate_special_piece, made_link, event_earn, add_move_count_ad, rush_event_start,
                        endless_league_earn, out_of_health, initialize, super_power_unlock, team_creation,
                        team_health_collect, team_help_user, leaderboard_claim, meta_purchase, meta_scene_complete,
                        star_balance, team_progressive_claim, badge_event_start, badge_event_earn, piggy_bank_claim,
                        team_battle_claim, journeypass_event_earn, journeypass_team_gift, winstreak_event_earn,
                        team_ranking, personal_ranking, free_claim, iap_claim, welcome_back_collect,
                        levelrace_event_earn, iap_buy, milestone_collect, seven_streak_collect, journeypass_reset,
                        session_check)
