#pragma once

// These mute or unmute what the player's options say. They do nothing without an audio manager.
void ApplySoundOption();
void ApplyMusicOption();
