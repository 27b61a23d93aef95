/*
 * Reads the atlas index into pages and sprites and decides which page textures stay in memory.
 * Sprites of one name share an Info that points to the texture of its page. A reload refills the
 * Info and a change of size gives the texture another file, so sprites already handed out follow
 * both. The flags _loadsAhead and _isHalfSize steer which pages are read in the background and
 * which are put away.
 */
#include "engine/draw/Atlas.h"

#include <algorithm>
#include <fstream>
#include <utility>

#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"

namespace Engine {

namespace {

struct PageFile {
  std::string file, halfFile;
  Vec2Int size;
  std::string folder;  // set for a page that is loaded on demand
};
BOOST_DESCRIBE_STRUCT(PageFile, (), (file, halfFile, size, folder))

struct SpriteFile {
  // An index into AtlasFile::pages.
  int page = 0;
  std::array<float, 4> rect{}, border{};  // in page pixels; rect from the upper left; border: left, bottom, right, top
  Vec2 offset, size, pivot;               // offset: trimmed at the left and top; pivot: from the lower left
  float ppu = 100;
};
BOOST_DESCRIBE_STRUCT(SpriteFile, (), (page, rect, border, offset, size, pivot, ppu))

struct AtlasFile {
  bool premultiplied = false;
  std::vector<PageFile> pages;
  std::map<std::string, SpriteFile> sprites;
};
BOOST_DESCRIBE_STRUCT(AtlasFile, (), (premultiplied, pages, sprites))

}  // namespace

Atlas& Atlas::Get() {
  static Atlas atlas;
  return atlas;
}

void Atlas::Read() {
  const auto path = GeneratedRoot() / "atlas.json";
  std::error_code ignored;
  // Taken before reading, so an index rewritten in the meantime has a different time and
  // ReloadIfChanged reads it again.
  _written = std::filesystem::last_write_time(path, ignored);
  std::ifstream stream(path, std::ios::binary);
  AtlasFile file;
  std::string error = "cannot be opened";
  if (!stream || !ReadJson(std::string(std::istreambuf_iterator<char>(stream), {}), file, error)) {
    Log::Error("{}: {}", path.string(), error);
    return;
  }
  _pages.clear();
  for (const PageFile& page : file.pages) {
    const std::string full = (GeneratedRoot() / page.file).string(), half = (GeneratedRoot() / page.halfFile).string();
    _pages.push_back({Texture::FromFile(full, page.size.x, page.size.y, file.premultiplied), full, half, page.folder});
  }
  for (const auto& [name, sprite] : file.sprites) {
    std::shared_ptr<Sprite::Info>& info = _sprites[name];
    // An existing Info is refilled, because sprites in use share it. A name that the new index
    // lacks keeps its old data.
    if (!info) info = std::make_shared<Sprite::Info>();
    const auto [x, y, width, height] = sprite.rect;
    info->Name = name;
    // at() throws for a page number out of range, so the unchecked access below is reached only
    // with a valid one.
    info->Picture = _pages.at(static_cast<std::size_t>(sprite.page)).Picture;
    info->Size = sprite.size;
    info->Pivot = sprite.pivot;
    info->Edges = {sprite.border[0], sprite.border[1], sprite.border[2], sprite.border[3]};
    info->PixelsPerUnit = sprite.ppu;
    // Measures from the bottom instead of the top: a sprite 100 high, with 10 trimmed at the top
    // and 60 drawn, starts at 30.
    info->Drawn = {sprite.offset.x, sprite.size.y - sprite.offset.y - height, width, height};
    const Vec2Int page = file.pages[static_cast<std::size_t>(sprite.page)].size;
    // The negative height flips the picture: y 200 and height 100 on a page 1000 high give 0.3 and
    // -0.1. Being fractions, they fit the half-size page too.
    info->Coordinates = {x / page.x, (y + height) / page.y, width / page.x, -height / page.y};
  }
}

bool Atlas::ReloadIfChanged() {
  std::error_code error;
  const auto written = std::filesystem::last_write_time(GeneratedRoot() / "atlas.json", error);
  if (error || written == _written) return false;
  Read();
  // Read has set up full-size pages. Clearing the flag first keeps UseHalfSize from returning
  // early.
  if (std::exchange(_isHalfSize, false)) UseHalfSize(true);
  return true;
}

Sprite Atlas::Find(std::string_view name) {
  const auto found = _sprites.find(name);
  if (found != _sprites.end()) return Sprite(found->second);
  Log::Error("There is no sprite \"{}\"", name);
  return {};
}

std::vector<std::string> Atlas::Names() const {
  std::vector<std::string> names;
  for (const auto& [name, info] : _sprites) names.push_back(name);
  return names;
}

void Atlas::LoadAhead() {
  _loadsAhead = true;
  for (const Page& page : _pages) {
    page.Picture->PutAway();
    if (_isHalfSize && page.Folder.empty()) page.Picture->LoadAhead();
  }
}

void Atlas::LoadAhead(const std::string& folder) {
  if (!_loadsAhead) return;
  for (Texture* page : PagesOf(folder)) page->LoadAhead();
}

void Atlas::LoadAhead(const std::string& folder, const Action<>& ready) {
  LoadAhead(folder);
  // The pages are looked up again for each check, as a reload may replace textures during the
  // wait.
  RunTask([this, folder, ready]() -> Task<> {
    // With a stepped clock, pages are there when they are drawn.
    const auto isArriving = [](const Texture* page) { return page->IsLoaded() && !page->IsUploaded(); };
    while (!Time::IsStepped() && std::ranges::any_of(PagesOf(folder), isArriving)) co_await NextFrame();
    ready();
  });
}

std::vector<Texture*> Atlas::PagesOf(const std::string& folder) const {
  std::vector<Texture*> pages;
  for (auto at = _sprites.lower_bound(folder); at != _sprites.end() && at->first.starts_with(folder); ++at) {
    // "scenes/ab" begins with "scenes/a" but is not inside it. Such names are skipped and do not
    // end the loop, since "scenes/a-b" sorts before "scenes/a/b".
    const bool isInside = at->first.size() == folder.size() || at->first[folder.size()] == '/';
    Texture* page = at->second->Picture.get();
    if (isInside && std::ranges::find(pages, page) == pages.end()) pages.push_back(page);
  }
  return pages;
}

Texture* Atlas::PageToUpload() const {
  for (const Page& page : _pages)
    if (page.Picture->IsReadyForUpload()) return page.Picture.get();
  return nullptr;
}

void Atlas::UseHalfSize(bool isHalfSize) {
  if (std::exchange(_isHalfSize, isHalfSize) == isHalfSize) return;
  for (const Page& page : _pages) {
    page.Picture->SetFile(isHalfSize ? page.HalfFile : page.File, isHalfSize);
    if (_loadsAhead) page.Picture->PutAway();
  }
}

void Atlas::PutUnusedAway() {
  constexpr double Patience = 30, Interval = 5;
  const double now = Time::Real();
  // Looks are at least 5 seconds apart. A page last drawn at second 100 survives a look at 128 and
  // is put away by one at 133.
  if (_isHalfSize || now < _nextLook) return;
  _nextLook = now + Interval;
  for (const Page& page : _pages)
    if (page.Picture->IsUploaded() && !page.Picture->IsDrawnSince(now - Patience)) page.Picture->PutAway();
}

// Pages outside the folders have an empty Folder, so an empty name must not match them.
void Atlas::Unload(const std::string& folder) {
  for (const Page& page : _pages)
    if (!folder.empty() && page.Folder == folder) page.Picture->PutAway();
}

std::map<std::string, std::size_t> Atlas::LoadedOnDemand() const {
  std::map<std::string, std::size_t> bytes;
  for (const Page& page : _pages) {
    const Vec2Int size = page.Picture->StoredSize();
    // Four bytes per pixel: 2048 by 2048 counts as 16777216. Starting with size_t keeps the
    // product from being computed in int.
    if (!page.Folder.empty() && page.Picture->IsLoaded()) bytes[page.Folder] += std::size_t{4} * size.x * size.y;
  }
  return bytes;
}

}  // namespace Engine
