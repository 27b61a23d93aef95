#pragma once

#include <functional>

#include "Random.h"
#include "Recipe.h"
#include "Score.h"

namespace Sound {

// Plays one note on one layer.
Samples Play(const Layer& layer, const Note& note, const Instruments& instruments, Random& random);

using Sink = std::function<void(const Samples& samples, double seconds, double gain)>;

// Plays a layer with all its notes and repeats; a voice plays each note on all its layers.
void PlayAll(const Layer& layer, const std::vector<Note>& notes, const Instruments& instruments, Random& random,
             const Sink& sink);

}  // namespace Sound
