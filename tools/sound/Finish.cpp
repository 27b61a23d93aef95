/*
 * Brings rendered sounds to an even loudness. Loudness filters the samples roughly as the ear does
 * and finds the strongest window; both finishing functions derive one gain from it. Effects are
 * also trimmed, faded and limited, while music keeps its exact length so that its end still meets
 * its start.
 */
#include "Finish.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Sound {
namespace {

constexpr double Ceiling = 0.85;        // the compressed file overshoots a little
constexpr double EffectLoudness = -17;  // dB, over a window of 0.15 s
constexpr double MusicBelowEffects = 10;
constexpr double EffectMoment = 0.15, MusicMoment = 3;

// The filter remembers the last two inputs and outputs, so each channel needs its own object and
// must be fed in order.
struct Biquad {
  double B0, B1, B2, A1, A2, X1 = 0, X2 = 0, Y1 = 0, Y2 = 0;

  double operator()(double x) {
    double y = B0 * x + B1 * X1 + B2 * X2 - A1 * Y1 - A2 * Y2;
    X2 = X1, X1 = x, Y2 = Y1, Y1 = y;
    return y;
  }
};

// A second-order filter without a resonant bump. The coefficients are already divided by the
// leading one, which is why the struct does not store it.
Biquad HighPass(double frequency) {
  double turn = 2 * std::numbers::pi * frequency / Rate, alpha = std::sin(turn) / 1.4142, cosine = std::cos(turn);
  double scale = 1 / (1 + alpha), edge = (1 + cosine) / 2 * scale;
  return {edge, -2 * edge, edge, -2 * cosine * scale, (1 - alpha) * scale};
}

// Lifts everything above 1.5 kHz by 4 dB.
Biquad Shelf() {
  // The exponent uses 40 because this value enters the gain squared: the full lift is 10^(4/20),
  // about 1.58.
  double a = std::pow(10, 4 / 40.0), turn = 2 * std::numbers::pi * 1500 / Rate, cosine = std::cos(turn);
  double slope = 2 * std::sqrt(a) * std::sin(turn) / 1.4142;
  double scale = 1 / (a + 1 - (a - 1) * cosine + slope);
  return {a * (a + 1 + (a - 1) * cosine + slope) * scale, -2 * a * (a - 1 + (a + 1) * cosine) * scale,
          a * (a + 1 + (a - 1) * cosine - slope) * scale, 2 * (a - 1 - (a + 1) * cosine) * scale,
          (a + 1 - (a - 1) * cosine - slope) * scale};
}

double Peak(const Samples& samples) {
  float peak = 0;
  for (float sample : samples) peak = std::max(peak, std::abs(sample));
  return peak;
}

double Factor(double decibels) { return std::pow(10, decibels / 20); }

// A look-ahead limiter: it lowers the gain smoothly around each peak.
void Limit(Samples& samples) {
  constexpr std::size_t Reach = 120;
  if (Peak(samples) <= Ceiling) return;
  std::size_t size = samples.size();
  std::vector<double> lowest(size, 1), gain(size);
  // Marks the gain a peak needs on 120 samples to both sides, keeping the smallest where peaks
  // overlap. The average taken below over the same width therefore cannot exceed what the peak
  // needs: a sample of 1.7 needs 0.5, and the 241 values around it are at most 0.5.
  for (std::size_t i = 0; i < size; ++i) {
    if (std::abs(samples[i]) <= Ceiling) continue;
    double needed = Ceiling / std::abs(samples[i]);
    for (std::size_t j = i < Reach ? 0 : i - Reach; j < std::min(size, i + Reach + 1); ++j)
      lowest[j] = std::min(lowest[j], needed);
  }
  double sum = 0;
  // Repeats the first and last value beyond the ends, so the window always holds the same number
  // of values.
  auto at = [&](std::ptrdiff_t i) { return lowest[std::size_t(std::clamp<std::ptrdiff_t>(i, 0, size - 1))]; };
  for (std::ptrdiff_t i = -std::ptrdiff_t(Reach); i <= std::ptrdiff_t(Reach); ++i) sum += at(i);
  for (std::size_t i = 0; i < size; ++i) {
    gain[i] = sum / (2 * Reach + 1);
    // Moves the window on by one sample, which saves adding up 241 values each time.
    sum += at(std::ptrdiff_t(i + Reach + 1)) - at(std::ptrdiff_t(i) - std::ptrdiff_t(Reach));
  }
  for (std::size_t i = 0; i < size; ++i) samples[i] *= float(gain[i]);
}

}  // namespace

double Loudness(const std::vector<Samples>& channels, double moment) {
  std::size_t window = std::size_t(moment * Rate), size = channels[0].size();
  std::vector<double> power(size);
  for (const Samples& channel : channels) {
    Biquad shelf = Shelf(), high = HighPass(60);
    for (std::size_t i = 0; i < size; ++i) {
      double heard = high(shelf(channel[i]));
      // Dividing by the number of channels makes a mono sound and the same sound on two channels
      // equally loud.
      power[i] += heard * heard / double(channels.size());
    }
  }
  double sum = 0, most = 0;
  for (std::size_t i = 0; i < size; ++i) {
    sum += power[i];
    if (i >= window) sum -= power[i - window];
    most = std::max(most, sum);
  }
  // Divides by the full window even when the sound is shorter, so 0.015 s of a tone reads 10 dB
  // below 0.15 s of it. The small addend keeps the logarithm finite and turns silence into -120
  // dB.
  return 10 * std::log10(most / double(window) + 1e-12);
}

void FinishEffect(Samples& samples, double length, double level) {
  Biquad high = HighPass(35);
  for (float& sample : samples) sample = float(high(sample));
  if (length > 0) {
    // A given length is exact: longer sounds are cut and shorter ones padded with silence.
    samples.resize(std::size_t(length * Rate));
  } else {
    // Without a given length, the tail below 0.2 % of the peak goes, but 441 samples, or 10 ms,
    // stay.
    double silence = Peak(samples) * 0.002;
    while (samples.size() > 441 && std::abs(samples.back()) < silence) samples.pop_back();
  }
  // Fades an eighth of the sound within these bounds, which is 5512 samples for one second. The
  // very last sample becomes 0.
  std::size_t fade = std::clamp<std::size_t>(samples.size() / 8, 200, 8000);
  for (std::size_t i = 0; i < std::min(fade, samples.size()); ++i)
    samples[samples.size() - 1 - i] *= float(0.5 - 0.5 * std::cos(std::numbers::pi * double(i) / double(fade)));

  // Measured after trimming and fading, since both change the loudness.
  double gain = Factor(EffectLoudness + level - Loudness({samples}, EffectMoment));
  // More gain would make the limiter flatten the attack of a short sound.
  gain = std::min(gain, Ceiling * Factor(4) / Peak(samples));
  for (float& sample : samples) sample *= float(gain);
  Limit(samples);
}

void FinishLoop(std::vector<Samples>& channels, double level) {
  double gain = Factor(EffectLoudness - MusicBelowEffects + level - Loudness(channels, MusicMoment));
  for (Samples& channel : channels) {
    Biquad high = HighPass(35);
    for (float sample : channel) high(sample);  // warms up the filter, so that the loop has no seam
    for (float& sample : channel) sample = float(high(sample) * gain);
  }
}

}  // namespace Sound
