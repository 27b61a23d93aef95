// Checks that any curve that is accepted can be evaluated and round-trips through JSON.
#include "engine/data/Record.h"

using namespace Engine;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string_view text(reinterpret_cast<const char*>(data), size);
  std::string error;
  Ease ease;
  if (!ReadJson(text, ease, error)) return -1;
  for (const float time : {-1e30f, -1.0f, 0.0f, 0.3f, 0.5f, 1.0f, 1e30f}) ease.At(time);
  Ease same;
  if (!ReadJson(WriteJson(ease), same, error) || !(same == ease)) std::terminate();
  return 0;
}
