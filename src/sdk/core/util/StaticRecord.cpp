/*
 * Names a record after its class without the namespaces: a type demangled as "Game::Save" gets the
 * name "Save".
 */
#include "sdk/core/util/StaticRecord.h"

#include <boost/core/demangle.hpp>

namespace {
std::string ClassName(const std::type_info& type) {
  const std::string full = boost::core::demangle(type.name());
  const std::size_t space = full.rfind("::");
  return space == std::string::npos ? full : full.substr(space + 2);
}
}  // namespace

StaticRecord::StaticRecord(const std::type_info& type) : Name(ClassName(type)), Type(type) {}
