#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <thread>
#include <vector>

namespace Tools {

// Calls work(0) .. work(count - 1) on all processors; work must not throw.
template <class Work>
void ForEachIndex(std::size_t count, Work work) {
  std::atomic<std::size_t> next = 0;
  auto run = [&] {
    for (std::size_t index; (index = next++) < count;) work(index);
  };
  std::size_t threads = std::min<std::size_t>(std::max(1u, std::thread::hardware_concurrency()), count);
  std::vector<std::jthread> helpers;
  for (std::size_t i = 1; i < threads; ++i) helpers.emplace_back(run);
  run();
}

}  // namespace Tools
