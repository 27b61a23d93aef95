/*
 * Fills the recipe structs from JSON by walking their described members, so a new member needs
 * only its entry in BOOST_DESCRIBE_CLASS if its type has a Read. The Read overloads call each
 * other down through structs, lists and maps to strings, numbers and curves. On the way back up,
 * Fail puts each level's key or index in front of the message, which gives a path such as
 * "/layers/0/gain: ...".
 */
#include "Recipe.h"

#include <cctype>
#include <stdexcept>

namespace Sound {
namespace {

namespace json = boost::json;

[[noreturn]] void Fail(const std::string& where, const std::exception& error) {
  std::string what = error.what();
  // An error from a nested value already starts with its path.
  throw std::runtime_error(where + (what.starts_with('/') ? "" : ": ") + what);
}

void Read(const json::value& value, std::string& to) { to = value.as_string().c_str(); }
void Read(const json::value& value, double& to) { to = value.to_number<double>(); }
// A fraction such as 2.5 throws here instead of being rounded.
void Read(const json::value& value, int& to) { to = value.to_number<int>(); }
void Read(const json::value& value, Curve& to) { to = ReadCurve(value); }

// Declared ahead because the struct reader below must find them for members that are vectors or
// maps.
template <class T>
void Read(const json::value& value, std::vector<T>& to);
template <class T>
void Read(const json::value& value, std::map<std::string, T>& to);

template <class T, class Members = boost::describe::describe_members<T, boost::describe::mod_public>>
void Read(const json::value& value, T& to) {
  std::size_t known = 0;
  boost::mp11::mp_for_each<Members>([&](auto member) {
    std::string name = member.name;
    name[0] = char(std::tolower(name[0]));
    const json::value* found = value.as_object().if_contains(name);
    // An absent member keeps the default from its declaration.
    if (!found) return;
    ++known;
    try {
      Read(*found, to.*member.pointer);
    } catch (const std::exception& error) {
      Fail("/" + name, error);
    }
  });
  // With the keys "wave" and "gian" only one of two is known, so the search below runs to name
  // 'gian'.
  if (known == value.as_object().size()) return;
  for (const auto& [key, unused] : value.as_object()) {
    bool found = false;
    boost::mp11::mp_for_each<Members>([&](auto member) {
      std::string name = member.name;
      name[0] = char(std::tolower(name[0]));
      found |= name == key;
    });
    if (!found) throw std::runtime_error("'" + std::string(key) + "' is no member of it");
  }
}

template <class T>
void Read(const json::value& value, std::vector<T>& to) {
  const json::array& list = value.as_array();
  to.resize(list.size());
  for (std::size_t i = 0; i < list.size(); ++i) try {
      Read(list[i], to[i]);
    } catch (const std::exception& error) {
      Fail("/" + std::to_string(i), error);
    }
}

template <class T>
void Read(const json::value& value, std::map<std::string, T>& to) {
  for (const auto& [key, part] : value.as_object()) try {
      Read(part, to[key]);
    } catch (const std::exception& error) {
      Fail("/" + std::string(key), error);
    }
}

}  // namespace

Instruments ReadInstruments(const json::value& value) {
  Instruments instruments;
  Read(value, instruments);
  return instruments;
}

Sound ReadSound(const json::value& value) {
  Sound sound;
  Read(value, sound);
  return sound;
}

}  // namespace Sound
