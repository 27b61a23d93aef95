/*
 * Adds a debug button that logs the frame meter's report, or fails with a hint when there is no
 * meter.
 */
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/device/DebugOption.h"
#include "engine/frame/FrameMeter.h"

namespace {

void LogSlowFrames() {
  Engine::FrameMeter* meter = Engine::FrameMeter::Get();
  if (!meter) throw std::runtime_error("frames are measured only with --live or --debug");
  Engine::Log::Info("{}", meter->Report());
}

const auto slowFrames = Engine::DebugOption::Button("Speed", "slow-frames", LogSlowFrames);

}  // namespace
