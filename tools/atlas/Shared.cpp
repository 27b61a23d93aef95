/*
 * Cuts the shared SVG files into parts and returns, for one drawing, the text of those it needs.
 * The constructor reads the files first and checks the references between parts afterwards, since
 * a part may refer to one in a later file. The maps and sets hold indexes into _parts, so parts
 * may only be added at the end.
 */
#include "Shared.h"

#include <algorithm>
#include <stdexcept>

#include "Markup.h"

namespace Atlas {

Shared::Shared(const std::filesystem::path& folder) {
  // The sorted set makes the order of the parts independent of the order in which the file system
  // lists the files. A missing folder simply gives no parts.
  std::set<std::filesystem::path> files;
  if (std::filesystem::exists(folder))
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
      if (entry.path().extension() == ".svg") files.insert(entry.path());
  for (const auto& file : files) try {
      Read(ReadFile(file));
    } catch (const std::exception& error) {
      throw std::runtime_error(file.string() + ": " + error.what());
    }
  for (const Part& part : _parts)
    for (const std::string& id : part.References)
      if (!_places.contains(id)) throw std::runtime_error(folder.string() + ": '#" + id + "' is used but not defined");
}

void Shared::Read(const std::string& text) {
  Root root = ReadRoot(text);
  std::size_t end = text.rfind("</svg>");
  if (end == std::string::npos || end < root.TagEnd) throw std::runtime_error("has no </svg>");
  std::string inner = text.substr(root.TagEnd, end - root.TagEnd);
  for (std::size_t at = 0; (at = inner.find('<', at)) != std::string::npos;) {
    if (inner.compare(at, 5, "<defs") == 0 || inner.compare(at, 6, "</defs") == 0) {
      // Skips only the tag itself, so that the children of defs become parts of their own.
      at = inner.find('>', at);
      continue;
    }
    std::size_t next = SkipElement(inner, at);
    Part part{inner.substr(at, next - at), {}};
    at = next;
    if (part.Text.starts_with("<!--")) continue;
    part.References = References(part.Text);
    // On one line, so that messages about a drawing still name the right line.
    std::replace(part.Text.begin(), part.Text.end(), '\n', ' ');
    std::set<std::string> ids = Ids(part.Text);
    // This is the index that the part gets when it is added below.
    if (ids.empty()) _always.insert(_parts.size());
    // Ids of nested elements count too, so a reference to an inner one brings in the whole part.
    for (const std::string& id : ids)
      if (!_places.emplace(id, _parts.size()).second) throw std::runtime_error("defines id '" + id + "' a second time");
    _parts.push_back(std::move(part));
  }
}

std::string Shared::For(const std::string& drawing) const {
  std::set<std::string> own = Ids(drawing), open;
  for (const std::string& id : own)
    if (_places.contains(id)) throw std::runtime_error("defines id '" + id + "', which shared art has already");
  // The renderer would silently draw nothing for a missing gradient.
  for (const std::string& id : References(drawing))
    if (_places.contains(id))
      open.insert(id);
    else if (!own.contains(id))
      throw std::runtime_error("uses '#" + id + "', which neither it nor shared art defines");

  std::set<std::size_t> needed = _always;
  // No id leads to these parts, so the loop below would not follow their references by itself.
  for (std::size_t always : _always) open.insert(_parts[always].References.begin(), _parts[always].References.end());
  // If a drawing uses a and the part of a refers to b, both parts are taken. A part adds its
  // references only when it is first needed, so circles come to an end.
  while (!open.empty()) {
    std::size_t place = _places.at(*open.begin());
    open.erase(open.begin());
    if (needed.insert(place).second) open.insert(_parts[place].References.begin(), _parts[place].References.end());
  }
  std::string text;
  // The set is ordered, so the text follows the order of the parts and not the order in which they
  // were found.
  for (std::size_t place : needed) text += _parts[place].Text;
  return text;
}

}  // namespace Atlas
