#pragma once
#include "engine/storage/RecordStorePlayer.h"

// Merges the save classes of two devices by their rules (see MergeRule). For this it notes in each record when a member
// was changed, and when the player went back, such as with a debug option.
Engine::RecordMerger MakeSaveMerger();
