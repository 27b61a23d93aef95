#pragma once

#include "Curve.h"

namespace Sound {

// The loudest moment in decibels, weighted as the ear does; short clicks count less than what lasts.
double Loudness(const std::vector<Samples>& sides, double moment);

// Removes what no speaker plays, cuts silence off, brings the sound to its loudness and keeps peaks below full scale.
void FinishEffect(Samples& samples, double length, double level);
void FinishLoop(std::vector<Samples>& sides, double level);

}  // namespace Sound
