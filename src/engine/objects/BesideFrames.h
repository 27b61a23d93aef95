#pragma once
#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"

namespace Engine {

// Does work that would be too long for a frame on the thread pool. With a stepped clock it stays in the frame, so that
// a run can be repeated.
template <class F>
Task<std::invoke_result_t<F&>> BesideFrames(F work) {
  if (Time::IsStepped()) co_return work();
  co_return co_await OnPool(std::move(work));
}

}  // namespace Engine
