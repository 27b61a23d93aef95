/*
 * Defines fixed vocabularies as described enums, whose member names can be read as text at run
 * time. The name is the word itself, so renaming a member changes the word. The underscore in
 * auto_ is needed because auto is a C++ keyword.
 */
#pragma once
#include "engine/base/Describe.h"

// Members are numbered from 0 in the order given, so accept is 0 and reject is 1.
BOOST_DEFINE_ENUM_CLASS(ConsentResult, accept, reject)

BOOST_DEFINE_ENUM_CLASS(GameEventType, endless_league, rush_event, progressive_event, team_battle, winstreak_event,
                        journey_pass, levelrace_event, seven_streak_event)

BOOST_DEFINE_ENUM_CLASS(GameEventJoinType, auto_, normal, click, free, iap)

BOOST_DEFINE_ENUM_CLASS(MissionStatus, finished, claimed, unclaimed, start, fail)

BOOST_DEFINE_ENUM_CLASS(TutorialStep, forced_mechanic, forced_special_combo_piece, forced_special_piece, level_element,
                        propeller, superpower, booster, target_panel, play_button, team)

BOOST_DEFINE_ENUM_CLASS(ProgressionType, build)

namespace Game::Team::Data {

BOOST_DEFINE_ENUM_CLASS(TeamEventAction, create, join, join_request, allow, deny, quit, kick, promote, demote,
                        change_status, health, gold)

BOOST_DEFINE_ENUM_CLASS(TeamEventReason, new_team, open, closed, join_request, self_quit, kick, leader, promote, demote,
                        existing_team, request, send, team)

}  // namespace Game::Team::Data
