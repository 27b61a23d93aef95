#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Action.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// The data that all copies of a Sprite share.
struct Sprite::Info {
  std::string Name;
  std::shared_ptr<Texture> Picture;
  Vec2 Size, Pivot{0.5f, 0.5f};
  Border Edges;
  float PixelsPerUnit = 100;
  Rect Drawn, Coordinates;
};

// The texture atlas that the build generates from the art, with all sprites by name. Its index is read on first use.
class Atlas {
 public:
  static Atlas& Get();

  Sprite Find(std::string_view name);
  bool Has(std::string_view name) const { return _sprites.contains(name); }
  std::vector<std::string> Names() const;
  // Reads the index and the pages again if the build has drawn new ones. Sprites stay valid and show the new art.
  bool ReloadIfChanged();
  // Reads the half-size pages in the background, so that no frame waits for one. Full-size pages need most of the
  // game's memory, so each is read when it is first drawn or asked for.
  void LoadAhead();
  Texture* PageToUpload() const;  // one that has been read in the background, or null

  // The art is drawn for a screen of 1080 pixels. A window of half that width or less shows no more than the half-size
  // pages hold, and they need a quarter of the memory and loading time. Sprites stay valid across a change.
  void UseHalfSize(bool isHalfSize);

  void PutUnusedAway();  // frees the full-size pages that have been out of sight for a while

  // Reads the pages with the art of a folder in the background, provided that LoadAhead() was called for a window. Each
  // folder below scenes/ has pages of its own, which LoadAhead() leaves out.
  void LoadAhead(const std::string& folder);
  // The same, and calls `ready` when the folder can be drawn without waiting; that may be at once.
  void LoadAhead(const std::string& folder, const Action<>& ready);
  void Unload(const std::string& folder);  // its sprites stay valid; drawing one loads the page again
  std::map<std::string, std::size_t> LoadedOnDemand() const;  // bytes of pixels in memory, by folder

 private:
  struct Page {
    std::shared_ptr<Texture> Picture;
    std::string File, HalfFile;
    std::string Folder;  // set for a page that is loaded on demand
  };

  Atlas() { Read(); }
  void Read();
  std::vector<Texture*> PagesOf(const std::string& folder) const;

  std::filesystem::file_time_type _written;
  std::vector<Page> _pages;
  bool _loadsAhead = false, _isHalfSize = false;
  double _nextLook = 0;
  std::map<std::string, std::shared_ptr<Sprite::Info>, std::less<>> _sprites;
};

}  // namespace Engine
