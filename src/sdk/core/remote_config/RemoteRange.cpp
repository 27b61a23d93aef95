/*
 * Keeps the permitted ranges in one map, keyed by the address of the config field, which Check
 * looks up before a value is stored.
 */
#include "sdk/core/remote_config/RemoteRange.h"

#include <map>
#include <stdexcept>

#include "engine/base/Format.h"

namespace {

std::map<const void*, std::pair<double, double>>& RangesByField() {
  // Created on first use, because RemoteRange objects in other source files may register before
  // this file's statics are initialized.
  static std::map<const void*, std::pair<double, double>> ranges;
  return ranges;
}

}  // namespace

void RemoteRange::Add(const void* field, double least, double most) { RangesByField()[field] = {least, most}; }

void RemoteRange::Check(const void* field, double number) {
  const auto found = RangesByField().find(field);
  if (found == RangesByField().end()) return;
  const auto [least, most] = found->second;
  // Both ends are allowed.
  if (number < least || number > most)
    throw std::out_of_range(Engine::Format("It must lie between {} and {}", least, most));
}
