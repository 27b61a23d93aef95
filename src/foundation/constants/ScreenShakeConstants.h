/*
 * Holds six shake presets as plain data, each with the same four values: duration, strength,
 * vibrato and randomness. Low, medium and high have identical defaults, so they differ only once a
 * loaded asset sets them apart. Read a preset's four fields together, because mixing presets
 * changes the feel of the shake.
 */
#pragma once
#include "engine/base/Describe.h"
#include "engine/base/Math.h"

// Camera shake settings: duration in seconds, strength per axis, swings per second and randomness in degrees.
struct ScreenShakeConstants {
  float cameraShakeDurationLow = 0.4f;
  Engine::Vec3 cameraShakeRelativePositionLow{0.05f, 0.05f, 0};
  // At 25 swings per second, the 0.4 s duration gives about 10 swings.
  int cameraShakeVibratoLow = 25;
  float cameraShakeRandomnessLow = 90;
  float cameraShakeDurationMedium = 0.4f;
  Engine::Vec3 cameraShakeRelativePositionMedium{0.05f, 0.05f, 0};
  int cameraShakeVibratoMedium = 25;
  float cameraShakeRandomnessMedium = 90;
  float cameraShakeDurationHigh = 0.4f;
  Engine::Vec3 cameraShakeRelativePositionHigh{0.05f, 0.05f, 0};
  int cameraShakeVibratoHigh = 25;
  float cameraShakeRandomnessHigh = 90;
  // Ten times as long as the general presets, but weaker at 0.032 per axis; 4 s at 26 swings per
  // second is about 104 swings.
  float cameraShakeDurationRowBreaker = 4;
  Engine::Vec3 cameraShakeRelativePositionRowBreaker{0.032f, 0.032f, 0};
  int cameraShakeVibratoRowBreaker = 26;
  float cameraShakeRandomnessRowBreaker = 45;
  float cameraShakeDurationColumnBreaker = 4;
  Engine::Vec3 cameraShakeRelativePositionColumnBreaker{0.032f, 0.032f, 0};
  int cameraShakeVibratoColumnBreaker = 26;
  float cameraShakeRandomnessColumnBreaker = 45;
  float cameraShakeDurationUICamera = 0.4f;
  // A hundred times the 0.05 of the general presets, so strengths can't be swapped between the
  // two. With z at 0 the camera keeps its depth.
  Engine::Vec3 cameraShakeRelativePositionUICamera{5, 5, 0};
  int cameraShakeVibratoUICamera = 25;
  float cameraShakeRandomnessUICamera = 90;

  // A new preset needs all four of its fields in this list, or the description will omit them.
  BOOST_DESCRIBE_CLASS(ScreenShakeConstants, (),
                       (cameraShakeDurationLow, cameraShakeRelativePositionLow, cameraShakeVibratoLow,
                        cameraShakeRandomnessLow, cameraShakeDurationMedium, cameraShakeRelativePositionMedium,
                        cameraShakeVibratoMedium, cameraShakeRandomnessMedium, cameraShakeDurationHigh,
                        cameraShakeRelativePositionHigh, cameraShakeVibratoHigh, cameraShakeRandomnessHigh,
                        cameraShakeDurationRowBreaker, cameraShakeRelativePositionRowBreaker,
                        cameraShakeVibratoRowBreaker, cameraShakeRandomnessRowBreaker, cameraShakeDurationColumnBreaker,
                        cameraShakeRelativePositionColumnBreaker, cameraShakeVibratoColumnBreaker,
                        cameraShakeRandomnessColumnBreaker, cameraShakeDurationUICamera,
                        cameraShakeRelativePositionUICamera, cameraShakeVibratoUICamera, cameraShakeRandomnessUICamera),
                       (), ())
};
