#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// When the instance of a screen is created. A template states it on its root: "creation": "Immediate".
enum class ScreenCreation {
  OnDemand,     // when it is first opened; the default
  Immediate,    // with the frame: for screens that listen to signals while they are closed
  Queued,       // one per frame during loading: for large screens that must open without a stutter
  Independent,  // not a screen but an AIndependentUIPanel, which the UI manager creates after the queued screens
};
BOOST_DESCRIBE_ENUM(ScreenCreation, OnDemand, Immediate, Queued, Independent)

// The index of all screen templates: every file below assets/templates/screens, except in folders named "parts". The
// file name is the screen id.
class ScreenCatalog {
 public:
  ScreenCatalog();  // reads the folder; an id that is used twice is logged

  const std::string* FindPath(const std::string& screenId) const;
  std::vector<std::string> Ids() const;                         // in alphabetical order
  std::vector<std::string> Ids(ScreenCreation creation) const;  // likewise

 private:
  struct Entry {
    std::string Path;
    ScreenCreation Creation;
  };
  std::map<std::string, Entry> _entries;
};
