/*
 * Synthesizes notes and hands them to a sink with their start time and gain. PlayAll repeats and
 * scatters a layer's notes and, if the layer names a voice, plays the layers of that voice
 * instead. Play builds one note: a pitch for each sample, then a source (noise, string, struck
 * object or wave), then filters, and at last drive, gain and envelope. All random choices come
 * from one shared generator, so adding, removing or reordering a draw changes what is rendered
 * after it.
 */
#include "Player.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <stdexcept>

namespace Sound {
namespace {

constexpr double TwoPi = 2 * std::numbers::pi;

// Returns a waveform's value at a phase from 0 to 1. `step` is the phase advance per sample.
using Shape = double (*)(double phase, double step);

double Sine(double phase, double) { return std::sin(TwoPi * phase); }

// Rounded corners keep these two waveforms from aliasing.
double Triangle(double phase, double) { return std::asin(0.97 * std::sin(TwoPi * phase)) / std::asin(0.97); }
double Square(double phase, double) { return std::tanh(4 * std::sin(TwoPi * phase)); }

// A falling ramp from 1 to -1. Within one step on either side of the jump a parabola bends it
// through 0, because a hard jump would alias. At phase 0 the result is 1 - 1 = 0, and one step
// later it is the plain ramp again.
double Saw(double phase, double step) {
  double saw = 1 - 2 * phase;
  if (double t = phase / step; t < 1) return saw + 2 * t - t * t - 1;
  if (double t = (phase - 1) / step; t > -1) return saw + t * t + 2 * t + 1;
  return saw;
}

// Play handles noise, pluck and strike itself, so any other unknown name ends in the error here.
Shape ShapeOf(const std::string& name) {
  static const std::map<std::string, Shape> shapes{
      {"sine", Sine}, {"triangle", Triangle}, {"square", Square}, {"saw", Saw}};
  auto shape = shapes.find(name);
  if (shape == shapes.end()) throw std::runtime_error("'" + name + "' is no wave");
  return shape->second;
}

Samples Tone(const Layer& layer, const Samples& pitch, double length) {
  Samples samples(pitch.size());
  Samples depth = layer.Fm.Empty() ? Samples() : Draw(layer.Fm, length, pitch.size(), Interpolation::Loudness);
  Shape shape = ShapeOf(layer.Wave);
  double phase = 0, other = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    // The modulating sine runs at FmRatio times the pitch. Its depth is in radians, and the
    // division turns that into a part of a cycle.
    double shift = depth.empty() ? 0 : depth[i] * std::sin(TwoPi * other) / TwoPi;
    double at = phase + shift, step = pitch[i] / Rate;
    // Subtracting the floor brings the phase into 0 to 1, even when the shift makes it negative.
    samples[i] = float(shape(at - std::floor(at), step));
    // The phase is summed up step by step, so a changing pitch bends the wave without a jump.
    phase += step;
    other += step * layer.FmRatio;
  }
  return samples;
}

// A plucked string (Karplus-Strong): a burst of noise circulates in a delay line with a low-pass filter.
Samples Pluck(const Layer& layer, const Samples& pitch, double decay, double velocity, Random& random) {
  // Softer notes are also duller: velocity 0.5 leaves 0.8 of the hardness.
  double hardness = std::clamp(layer.Hardness * (0.6 + 0.4 * velocity), 0.0, 1.0);
  double damping = 0.55 - 0.5 * hardness;
  auto period = [&](double frequency) {
    double turn = TwoPi * frequency / Rate;
    // The low-pass filter in the loop delays the wave as well. Its delay at this frequency is
    // taken off the line, or the string would sound flat.
    return Rate / frequency - std::atan2(damping * std::sin(turn), 1 - damping * std::cos(turn)) / turn;
  };
  // The line must hold the longest period with some room for the neighbours read below. A lowest
  // pitch of 110 Hz needs about 409 samples and gets 512.
  std::size_t size = 1;
  while (size < Rate / *std::min_element(pitch.begin(), pitch.end()) + 8) size *= 2;
  std::vector<double> line(size);

  std::size_t first = std::size_t(period(pitch[0])) + 1, picked = std::max<std::size_t>(1, first / 5);
  std::vector<double> burst(first);
  double soft = 0, mean = 0, energy = 0;
  // Smooths the noise; a harder pick keeps more of its high part.
  for (double& value : burst) value = soft += (random.Signed() - soft) * (0.15 + 0.8 * hardness);
  std::vector<double> comb(first);
  // Subtracting a copy shifted by a fifth of the period weakens about every fifth overtone, as on
  // a string plucked a fifth along its length.
  for (std::size_t i = 0; i < first; ++i) mean += comb[i] = burst[i] - burst[(i + first - picked) % first];
  mean /= double(first);
  for (double& value : comb) energy += (value - mean) * (value - mean);
  // Together with removing the mean, this starts each string at the same strength, whatever the
  // noise and hardness were. The small addend prevents a division by zero.
  double level = 0.35 / std::sqrt(energy / double(first) + 1e-12);

  double turn = TwoPi * pitch[0] / Rate;
  // What the low-pass filter lets through at the first pitch. The loss below makes up for it, so
  // that the filter does not shorten the wanted decay.
  double passed = (1 - damping) / std::sqrt(1 - 2 * damping * std::cos(turn) + damping * damping);
  // Aims at a fall of 60 dB over the decay time: 440 Hz and 1 s mean a factor of 0.984 for each
  // round. The cap below 1 keeps the string from ringing on without loss.
  double loss = std::min(0.99995, std::pow(10, -3 / (pitch[0] * decay)) / passed);
  Samples samples(pitch.size());
  double low = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    // Adding the size keeps the index positive during the first rounds without changing the place
    // in the line.
    double back = double(i + size) - period(pitch[i]);
    std::size_t at = std::size_t(back);
    double t = back - double(at);
    double a = line[(at - 1) % size], b = line[at % size], c = line[(at + 1) % size], d = line[(at + 2) % size];
    // A cubic curve through four neighbours reads between samples. Whole samples alone would put
    // high notes out of tune and make glides step.
    double value = b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
    // Only the first period is excited; from then on the string lives on what comes back from the
    // line.
    if (i < first) value += (comb[i] - mean) * level;
    low += (value - low) * (1 - damping);
    line[i % size] = low * loss;
    samples[i] = float(low);
  }
  return samples;
}

// A struck object (modal synthesis): each mode is a sine with its own decay.
Samples Strike(const Layer& layer, const Samples& pitch, double decay, double velocity, const Instruments& instruments,
               Random& random) {
  auto material = instruments.Materials.find(layer.Material);
  if (material == instruments.Materials.end())
    throw std::runtime_error("there is no material '" + layer.Material + "'");
  // A softer mallet excites the high modes less.
  double brightest = 300 * std::exp2(6 * layer.Hardness * (0.7 + 0.3 * velocity));
  Samples samples(pitch.size());
  for (const Mode& mode : material->second) {
    // Each mode is detuned by a little, so repeated strikes do not sound identical.
    double ratio = mode.at(0) * (1 + 0.002 * random.Signed());
    double frequency = pitch[0] * ratio;
    // Leaves out modes close to half the sample rate, which cannot be represented well.
    if (frequency > 0.45 * Rate) continue;
    // A mode at the brightest frequency is halved, and higher ones are weakened further.
    double loudness = mode.at(1) * (0.9 + 0.2 * random.Part()) / (1 + std::pow(frequency / brightest, 2));
    // The factor for one sample that gives a fall of 60 dB over the decay time scaled for this
    // mode.
    double fade = std::pow(10, -3 / (decay * mode.at(2) * Rate));
    double phase = 0;
    for (std::size_t i = 0; i < samples.size() && loudness > 1e-5; ++i) {
      samples[i] += float(loudness * std::sin(phase));
      phase += TwoPi * pitch[i] * ratio / Rate;
      loudness *= fade;
    }
  }
  return samples;
}

// A state variable filter: two running states yield low, band and high from one pass, and the kind
// picks the output. An empty cutoff leaves the samples untouched.
void Filter(Samples& samples, const Curve& cutoff, double length, double resonance, char kind) {
  if (cutoff.Empty()) return;
  Samples frequency = Draw(cutoff, length, samples.size(), Interpolation::Pitch);
  double damping = 1 / resonance, first = 0, second = 0, g = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    // The tangent is costly, so it is renewed every 16 samples. The upper limit matters because
    // the tangent grows without bound towards half the sample rate.
    if (i % 16 == 0) g = std::tan(TwoPi / 2 * std::clamp(double(frequency[i]), 10.0, 0.45 * Rate) / Rate);
    double input = samples[i] - second;
    double scale = 1 / (1 + g * (g + damping));
    double band = scale * (first + g * input);
    double low = second + g * band;
    first = 2 * band - first;
    second = 2 * low - second;
    // The high part is what remains after low and band are taken from the input. Scaling the band
    // by the damping keeps its centre at the input's level, whatever the resonance.
    samples[i] = float(kind == 'l' ? low : kind == 'b' ? damping * band : samples[i] - damping * band - low);
  }
}

// The nearest of the notes C, D, G and A, which suit the music of the menu (in F) and of the levels (in C).
double InKey(double pitch) {
  double semitones = 12 * std::log2(pitch / Frequency(60)), octave = 12 * std::floor(semitones / 12);
  double nearest = octave;
  // The offsets are semitones above C, and 12 is the C of the next octave. Five semitones lie 3
  // from D and 2 from G, so G wins.
  for (double note : {2, 7, 9, 12})
    if (std::abs(octave + note - semitones) < std::abs(nearest - semitones)) nearest = octave + note;
  return Frequency(60 + nearest);
}

Curve EnvelopeOf(const Layer& layer, double held) {
  if (layer.Envelope.size() != 4) throw std::runtime_error("an envelope is attack, decay, level held, release");
  // The minimum times keep the points of the curve apart, since interpolation divides by the
  // distance between them.
  double attack = std::max(0.001, layer.Envelope[0]), decay = std::max(0.001, layer.Envelope[1]);
  double level = layer.Envelope[2], release = std::max(0.002, layer.Envelope[3]);
  // A note shorter than attack and decay is held until both are over. Attack 0.01, decay 0.1 and
  // release 0.2 with a note of 0.05 start the release at 0.111 and end at 0.311.
  held = std::max(held, attack + decay + 0.001);
  Curve curve;
  curve.Points = {{0, 0}, {attack, 1}, {attack + decay, level}, {held, level}, {held + release, 0}};
  return curve;
}

}  // namespace

Samples Play(const Layer& layer, const Note& note, const Instruments& instruments, Random& random) {
  bool rings = layer.Wave == "pluck" || layer.Wave == "strike";
  // Higher notes decay faster.
  double decay = layer.Decay * (note.Pitch > 20 ? std::pow(261.6 / note.Pitch, 0.4) : 1);
  Curve envelope;
  // The layer's own length wins; otherwise plucked and struck sounds last for their decay and the
  // rest for the note. An envelope then adds its release to this.
  double length = layer.Length > 0 ? layer.Length : rings ? decay : note.Length;
  if (!layer.Envelope.empty()) {
    envelope = EnvelopeOf(layer, length);
    length = envelope.Points.back().Time;
  }
  std::size_t count = std::size_t(length * Rate);
  if (count < 2) throw std::runtime_error("it has no length");

  Samples pitch = Draw(layer.Pitch, length, count, Interpolation::Pitch);
  // The note's pitch multiplies the layer's curve, so either one may hold the frequency while the
  // other acts as a factor. The spread is in semitones.
  double transposed = note.Pitch * std::exp2(layer.PitchSpread * random.Signed() / 12);
  for (std::size_t i = 0; i < count; ++i) {
    double swing = layer.Vibrato > 0 ? std::sin(TwoPi * layer.VibratoRate * double(i) / Rate) : 0;
    pitch[i] *= float(transposed * (swing == 0 ? 1 : std::exp2(layer.Vibrato * swing / 12)));
  }

  Samples samples;
  if (layer.Wave == "noise") {
    samples.resize(count);
    for (float& sample : samples) sample = float(random.Signed());
  } else if (layer.Wave == "pluck") {
    samples = Pluck(layer, pitch, decay, note.Velocity, random);
  } else if (layer.Wave == "strike") {
    samples = Strike(layer, pitch, decay, note.Velocity, instruments, random);
  } else {
    samples = Tone(layer, pitch, length);
  }

  // The filters run one after the other, so a layer may combine them.
  Filter(samples, layer.HighPass, length, layer.Resonance, 'h');
  Filter(samples, layer.BandPass, length, layer.Resonance, 'b');
  Filter(samples, layer.LowPass, length, layer.Resonance, 'l');

  Samples gain = Draw(layer.Gain, length, count, Interpolation::Loudness);
  Samples shape = envelope.Empty() ? Samples(count, 1) : Draw(envelope, length, count, Interpolation::Loudness);
  if (layer.Tremolo > 0) {
    Samples rate = Draw(layer.TremoloRate, length, count, Interpolation::Pitch);
    double phase = 0;
    for (std::size_t i = 0; i < count; ++i) {
      // Dips from full gain down to 1 - Tremolo and back, starting at full gain.
      gain[i] *= float(1 - layer.Tremolo * (0.5 - 0.5 * std::cos(TwoPi * phase)));
      phase += rate[i] / Rate;
    }
  }
  double level = note.Velocity * (1 - layer.GainSpread * random.Part());
  // Plucked and struck sounds fade in over only 8 samples to keep their attack. Very short sounds
  // use a quarter of their length instead.
  std::size_t in = std::min<std::size_t>(rings ? 8 : 40, count / 4), out = std::min<std::size_t>(220, count / 4);
  for (std::size_t i = 0; i < count; ++i) {
    // Both ends are faded to avoid clicks.
    double edge = std::min({1.0, double(i) / double(in), double(count - 1 - i) / double(out)});
    double sample = samples[i];
    // Dividing by the curve's value at 1 keeps full scale at 1. Drive comes before gain and
    // envelope, so the distortion does not weaken as the note fades.
    if (layer.Drive > 0) sample = std::tanh(sample * (1 + layer.Drive)) / std::tanh(1 + layer.Drive);
    samples[i] = float(sample * gain[i] * shape[i] * level * edge);
  }
  return samples;
}

void PlayAll(const Layer& layer, const std::vector<Note>& notes, const Instruments& instruments, Random& random,
             const Sink& sink) {
  for (int i = 0; i < layer.Times; ++i) {
    // One offset serves all notes of a repeat, so a phrase stays together. Thinning above 1 crowds
    // the repeats towards the start: a draw of 0.5 with Thinning 2 lands at a quarter of Over.
    double scatter = layer.Times > 1 ? std::pow(random.Part(), layer.Thinning) * layer.Over : 0;
    for (const Note& note : notes) {
      double start = layer.At + scatter + note.Start;
      if (layer.Voice.empty()) {
        // Play has already applied this layer's gain, so the sink gets 1.
        sink(Play(layer, note, instruments, random), start, 1);
        continue;
      }
      auto voice = instruments.Voices.find(layer.Voice);
      if (voice == instruments.Voices.end()) throw std::runtime_error("there is no voice '" + layer.Voice + "'");
      // The layer's pitch, gain and spreads apply to all layers of the voice.
      Note played = note;
      played.Pitch *= std::exp2(layer.PitchSpread * random.Signed() / 12);
      // Only a constant pitch can transpose a voice; a curve with several points is not applied
      // here.
      if (layer.Pitch.Points.size() == 1) played.Pitch *= layer.Pitch.Points[0].Value;
      // Scattered repeats are moved to fitting notes after their random spread. A pitch of exactly
      // 1 stands for an unpitched note and is left alone.
      if (layer.Times > 1 && note.Pitch != 1) played.Pitch = InKey(played.Pitch);
      double gain = layer.Gain.Points[0].Value * (1 - layer.GainSpread * random.Part());
      // Each part brings its own repeats and scatter on top of the layer's. Parts go straight to
      // Play, which does not look at their Voice, so voices do not nest.
      for (const Layer& part : voice->second)
        for (int repeat = 0; repeat < part.Times; ++repeat)
          sink(Play(part, played, instruments, random),
               start + part.At + (part.Times > 1 ? std::pow(random.Part(), part.Thinning) * part.Over : 0), gain);
    }
  }
}

}  // namespace Sound
