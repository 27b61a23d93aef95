#include "guidance/audio/AudioSettings.h"

#include "engine/data/EnumWords.h"

using Game::Audio::AudioEnum;
