#pragma once
#include <span>

#include "engine/data/JsonValue.h"
#include "engine/storage/RecordStorePlayer.h"
#include "sdk/core/save/MergeRule.h"

// Merges the save classes of two devices by their rules (see MergeRule). For this it notes in each record when a member
// was changed, and when the player went back, such as with a debug option.
Engine::RecordMerger MakeSaveMerger();

// The record with what another copy of it has reached, by the rules of its members.
Engine::JsonValue JoinGrowth(const Engine::JsonValue& record, const Engine::JsonValue& other,
                             std::span<const MergeRule> rules);
