#include "Build.h"

#include <algorithm>
#include <atomic>
#include <bit>
#include <cstring>
#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>

#include "../common/Hash.h"
#include "../common/Parallel.h"
#include "Packer.h"
#include "Picture.h"

namespace Atlas {
namespace {

namespace fs = std::filesystem;

constexpr int PageSize = 2040;
constexpr int LargestPicture = 4096;  // every GPU supports this; an image larger than a page gets its own
constexpr int Padding = 4;            // one pixel at a page's smallest mipmap level
constexpr int OwnPageMinSize = 900;   // a sprite this large both ways gets its own page
constexpr int IllustrationArea = 150'000;
constexpr const char* Version = "3";  // change it to invalidate the cache when rendering or packing changes

// The part of a drawing that is left after trimming its transparent edges.
struct Trim {
  std::int32_t X = 0, Y = 0, Width = 0, Height = 0;
};

struct Sprite {
  const Drawing* Source = nullptr;
  std::string Key;
  Trim Part;
  int Page = 0;
  Area Place;  // with padding
};

struct Page {
  std::string Group;
  Packer Free;
  std::vector<const Sprite*> Sprites;
  int Width = 0, Height = 0;
};

Trim FindTrim(const Picture& picture, const Drawing& drawing) {
  // Nine-slice borders count from the real edges.
  if (drawing.Border != std::array<int, 4>{}) return {0, 0, picture.Width, picture.Height};
  int left = picture.Width, top = picture.Height, right = 0, bottom = 0;
  for (int y = 0; y < picture.Height; ++y)
    for (int x = 0; x < picture.Width; ++x)
      if (picture.Row(y)[x]) {
        left = std::min(left, x), right = std::max(right, x + 1);
        top = std::min(top, y), bottom = std::max(bottom, y + 1);
      }
  if (right == 0) return {0, 0, 1, 1};
  // One empty pixel stays, so that the edge fades out as it did in the drawing.
  left = std::max(0, left - 1), top = std::max(0, top - 1);
  right = std::min(picture.Width, right + 1), bottom = std::min(picture.Height, bottom + 1);
  return {left, top, right - left, bottom - top};
}

void WriteCached(const fs::path& path, const Trim& trim, const Picture& picture) {
  fs::path draft = path.string() + ".new";
  std::ofstream stream(draft, std::ios::binary);
  stream.write(reinterpret_cast<const char*>(&trim), sizeof trim);
  for (int y = trim.Y; y < trim.Y + trim.Height; ++y)
    stream.write(reinterpret_cast<const char*>(picture.Row(y) + trim.X), trim.Width * 4);
  stream.close();
  if (!stream) throw std::runtime_error("cannot write " + path.string());
  fs::rename(draft, path);
}

bool ReadCached(const fs::path& path, Trim& trim, Picture* picture = nullptr) {
  std::ifstream stream(path, std::ios::binary);
  if (!stream.read(reinterpret_cast<char*>(&trim), sizeof trim)) return false;
  if (!picture) return true;
  *picture = Picture(trim.Width, trim.Height);
  return bool(stream.read(reinterpret_cast<char*>(picture->Pixels.data()), picture->Pixels.size() * 4));
}

// Each folder below scenes/ has pages of its own, which the game loads and unloads together. Empty for all other art.
std::string OnDemandFolderOf(const std::string& name) {
  constexpr std::string_view Scenes = "scenes/";
  const std::size_t end = name.find('/', Scenes.size());
  return name.starts_with(Scenes) && end != std::string::npos ? name.substr(0, end) : "";
}

std::string GroupOf(const Sprite& sprite) {
  const std::string& name = sprite.Source->Name;
  if (sprite.Part.Width >= OwnPageMinSize && sprite.Part.Height >= OwnPageMinSize) return name;
  if (std::string folder = OnDemandFolderOf(name); !folder.empty()) return folder;
  // The large pictures of a popup lie apart from the icons, so that the game can free them while the popup is closed.
  if (sprite.Part.Width * sprite.Part.Height >= IllustrationArea) return name.substr(0, name.rfind('/') + 1);
  static const std::map<std::string, std::string> together{{"items", "board"}, {"icons", "kit"}};
  std::string top = name.substr(0, name.find('/'));
  auto found = together.find(top);
  return found == together.end() ? top : found->second;
}

// A sprite that only just fits on a page gets less padding or none.
int PaddedSize(int size) { return size > PageSize ? size + 2 * Padding : std::min(size + 2 * Padding, PageSize); }

// Page sizes are multiples of four, so that each pixel of the smaller versions covers whole pixels of the full one.
// None is a power of two, because software drivers compile every shader again for those.
int RoundedUp(int size) {
  const int rounded = (size + 3) / 4 * 4;
  return std::has_single_bit(static_cast<unsigned>(rounded)) ? rounded + 4 : rounded;
}

std::string FileOf(std::size_t page, bool isHalfSize) {
  return "page" + std::to_string(page) + (isHalfSize ? "-half.png" : ".png");
}

std::vector<Page> Pack(std::vector<Sprite>& sprites) {
  std::map<std::string, std::vector<Sprite*>> groups;
  for (Sprite& sprite : sprites) groups[GroupOf(sprite)].push_back(&sprite);
  std::vector<Page> pages;
  for (auto& [group, members] : groups) {
    // Tall ones first; equal ones stay sorted by name, so the result is always the same.
    std::stable_sort(members.begin(), members.end(), [](const Sprite* a, const Sprite* b) {
      return std::pair(a->Part.Height, a->Part.Width) > std::pair(b->Part.Height, b->Part.Width);
    });
    std::size_t first = pages.size();
    for (Sprite* sprite : members) {
      int width = PaddedSize(sprite->Part.Width), height = PaddedSize(sprite->Part.Height);
      std::optional<Area> place;
      std::size_t at = first;
      while (at < pages.size() && !(place = pages[at].Free.Place(width, height))) ++at;
      if (!place) {
        pages.push_back({group, Packer{std::max(width, PageSize), std::max(height, PageSize)}, {}});
        place = pages.back().Free.Place(width, height);
      }
      Page& page = pages[at];
      page.Sprites.push_back(sprite);
      page.Width = std::max(page.Width, RoundedUp(place->X + width));
      page.Height = std::max(page.Height, RoundedUp(place->Y + height));
      sprite->Page = int(at);
      sprite->Place = *place;
    }
  }
  return pages;
}

Area Inner(const Sprite& sprite) {
  return {sprite.Place.X + (sprite.Place.Width - sprite.Part.Width) / 2,
          sprite.Place.Y + (sprite.Place.Height - sprite.Part.Height) / 2, sprite.Part.Width, sprite.Part.Height};
}

// Its padding repeats the edge, so that filtering never mixes in a neighbour.
void Draw(Picture& page, const Picture& picture, const Sprite& sprite) {
  Area inner = Inner(sprite);
  for (int y = sprite.Place.Y; y < sprite.Place.Y + sprite.Place.Height; ++y) {
    const std::uint32_t* from = picture.Row(std::clamp(y - inner.Y, 0, inner.Height - 1));
    std::uint32_t* to = page.Row(y);
    std::memcpy(to + inner.X, from, inner.Width * 4);
    for (int x = sprite.Place.X; x < inner.X; ++x) to[x] = from[0];
    for (int x = inner.X + inner.Width; x < sprite.Place.X + sprite.Place.Width; ++x) to[x] = from[inner.Width - 1];
  }
}

std::string Index(const std::vector<Page>& pages, const std::vector<Sprite>& sprites) {
  std::ostringstream json;
  json << "{\"premultiplied\":true,\n\"pages\":[";
  for (std::size_t i = 0; i < pages.size(); ++i) {
    json << (i ? ",\n" : "\n") << "{\"file\":\"" << FileOf(i, false) << "\",\"halfFile\":\"" << FileOf(i, true)
         << "\",\"size\":[" << pages[i].Width << ',' << pages[i].Height << ']';
    if (const std::string folder = OnDemandFolderOf(pages[i].Sprites.front()->Source->Name); !folder.empty())
      json << ",\"folder\":\"" << folder << '"';
    json << '}';
  }
  json << "],\n\"sprites\":{";
  const char* separator = "\n";
  for (const Sprite& sprite : sprites) {
    const Drawing& source = *sprite.Source;
    Area inner = Inner(sprite);
    json << separator << '"' << source.Name << "\":{\"page\":" << sprite.Page << ",\"rect\":[" << inner.X << ','
         << inner.Y << ',' << inner.Width << ',' << inner.Height << "],\"offset\":[" << sprite.Part.X << ','
         << sprite.Part.Y << "],\"size\":[" << source.Width << ',' << source.Height << "],\"pivot\":["
         << source.Pivot[0] << ',' << source.Pivot[1] << "],\"border\":[" << source.Border[0] << ',' << source.Border[1]
         << ',' << source.Border[2] << ',' << source.Border[3] << "],\"ppu\":" << source.PixelsPerUnit << '}';
    separator = ",\n";
  }
  json << "}}\n";
  return json.str();
}

}  // namespace

Report Build(const fs::path& art, const fs::path& out) {
  std::vector<Drawing> drawings = ReadArt(art);
  const fs::path cache = out / "cache";
  fs::create_directories(cache);

  std::vector<Sprite> sprites(drawings.size());
  std::atomic<int> drawn = 0;
  Tools::ForEachIndex(drawings.size(), [&](std::size_t index) {
    Drawing& drawing = drawings[index];
    Sprite& sprite = sprites[index];
    sprite.Source = &drawing;
    if (!drawing.Error.empty()) return;
    try {
      if (drawing.Width > LargestPicture || drawing.Height > LargestPicture)
        throw std::runtime_error("is larger than " + std::to_string(LargestPicture) + " pixels");
      sprite.Key = Tools::Hash(Version + drawing.Name + drawing.Svg);
      if (ReadCached(cache / sprite.Key, sprite.Part)) return;
      Picture picture = Render(drawing);
      sprite.Part = FindTrim(picture, drawing);
      WriteCached(cache / sprite.Key, sprite.Part, picture);
      ++drawn;
    } catch (const std::exception& error) {
      drawing.Error = error.what();
    }
  });
  ThrowErrors(drawings);

  std::vector<Page> pages = Pack(sprites);
  std::vector<std::string> keys(pages.size());
  std::vector<std::string> errors(pages.size());
  std::atomic<int> written = 0;
  Tools::ForEachIndex(pages.size(), [&](std::size_t index) {
    const Page& page = pages[index];
    std::ostringstream content;
    for (const Sprite* sprite : page.Sprites)
      content << sprite->Key << ' ' << sprite->Place.X << ' ' << sprite->Place.Y << '\n';
    keys[index] = "page-" + std::to_string(index) + "-" + Tools::Hash(Version + content.str());
    const fs::path file = out / FileOf(index, false), halfFile = out / FileOf(index, true);
    if (fs::exists(cache / keys[index]) && fs::exists(file) && fs::exists(halfFile)) return;
    try {
      Picture picture(page.Width, page.Height);
      for (const Sprite* sprite : page.Sprites) {
        Picture part;
        Trim trim;
        if (!ReadCached(cache / sprite->Key, trim, &part))
          throw std::runtime_error((cache / sprite->Key).string() + ": is damaged, delete it");
        Draw(picture, part, *sprite);
      }
      WritePng(picture, file);
      WritePng(Halved(picture), halfFile);
      std::ofstream(cache / keys[index]);
      ++written;
    } catch (const std::exception& error) {
      errors[index] = error.what();
    }
  });
  for (const std::string& error : errors)
    if (!error.empty()) throw std::runtime_error(error);
  // Written even when nothing changed, because its timestamp tells the build that this step is done.
  // A running game reads it as soon as it changes, so it must be complete.
  if (!(std::ofstream(out / "atlas.json.new") << Index(pages, sprites)))
    throw std::runtime_error((out / "atlas.json.new").string() + ": cannot be written");
  fs::rename(out / "atlas.json.new", out / "atlas.json");

  std::set<std::string> used(keys.begin(), keys.end());
  for (const Sprite& sprite : sprites) used.insert(sprite.Key);
  for (const auto& entry : fs::directory_iterator(cache))
    if (!used.contains(entry.path().filename().string())) fs::remove(entry.path());
  for (std::size_t index = pages.size(); fs::remove(out / FileOf(index, false)); ++index)
    fs::remove(out / FileOf(index, true));
  return {int(sprites.size()), drawn, int(pages.size()), written};
}

}  // namespace Atlas
