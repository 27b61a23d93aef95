#pragma once

#include "Curve.h"

namespace Sound {

// Returns the loudness in decibels of the loudest window of `moment` seconds, weighted for human hearing.
double Loudness(const std::vector<Samples>& channels, double moment);

// Filters out sub-bass, trims the silence at the end, normalizes the loudness and limits the peaks.
void FinishEffect(Samples& samples, double length, double level);
void FinishLoop(std::vector<Samples>& channels, double level);

}  // namespace Sound
