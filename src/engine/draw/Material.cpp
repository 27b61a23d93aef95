/*
 * Turns names into shared materials and holds the values that a look's shader receives. Find asks
 * its cache first; on a miss, Load reads the JSON file or falls back to a look of that name, and
 * Fill applies the file's entries. Property values sit in an array in the order of the look's
 * Properties, so ValueOf turns a name into a slot with a linear search. The picture is kept
 * outside that array and has its own accessors.
 */
#include "engine/draw/Material.h"

#include <fstream>
#include <map>

#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include "engine/draw/Look.h"

namespace Engine {

namespace {

// Returns an empty string on success, otherwise the message for the first bad entry. Entries
// before it are already applied by then, so the caller has to drop the material.
std::string Fill(Material& material, const JsonValue& file) {
  std::string error;
  for (const auto& [name, value] : file.Object()) {
    if (name == "look") continue;
    if (name == "keywords") {
      for (const JsonValue& keyword : value.Items())
        if (keyword.AsText()) material.SetKeyword(*keyword.AsText(), true);
      continue;
    }
    // Has() also accepts the picture, so without this test SetVector would silently ignore the
    // entry.
    if (name == Material::PictureProperty) return "its picture can only be set by the game";
    if (!material.Has(name)) return "its look has no property \"" + name + "\"";
    Color color;
    Vec4 vector;
    // The JSON type picks the conversion: text is a colour, a list is a vector, and anything else
    // must be a number, which goes into x.
    const bool isRead = value.IsText()   ? FromJson(value, color, error)
                        : value.IsList() ? FromJson(value, vector, error)
                                         : FromJson(value, vector.x, error);
    if (!isRead) return name + ": " + error;
    if (value.IsText())
      material.SetColor(name, color);
    else
      material.SetVector(name, vector);
  }
  return {};
}

// A file takes precedence over a look with the same name. Null means that neither exists; a broken
// file gives Plain() instead, which Find caches, so its error is logged once.
std::shared_ptr<Material> Load(const std::string& name) {
  const auto path = AssetRoot() / "materials" / (name + ".json");
  std::ifstream stream(path, std::ios::binary);
  if (!stream) {
    const Look* look = Look::Find(name);
    return look ? std::make_shared<Material>(*look, name) : nullptr;
  }
  JsonValue file;
  std::string error;
  if (ParseJson(std::string(std::istreambuf_iterator<char>(stream), {}), file, error)) {
    const std::string* lookName = file["look"].AsText();
    const Look* look = Look::Find(lookName ? *lookName : "Sprite");
    if (look) {
      auto material = std::make_shared<Material>(*look, name);
      error = Fill(*material, file);
      if (error.empty()) return material;
    } else {
      // "Sprite" is a known look, so a failed search means that the file named one and lookName is
      // not null.
      error = "there is no look \"" + *lookName + "\"";
    }
  }
  Log::Error("{}: {}", path.string(), error);
  return Material::Plain();
}

}  // namespace

// Keeps a pointer to the look, which must outlive the material. A look may have at most
// MaxProperties properties; "Font" uses all 8.
Material::Material(const Look& look, std::string name) : _look(&look), _name(std::move(name)) {
  for (std::size_t i = 0; i < look.Properties.size(); ++i) _values[i] = look.Properties[i].Value;
}

bool Material::Exists(std::string_view name) {
  return Look::Find(name) || std::filesystem::exists(AssetRoot() / "materials" / (std::string(name) + ".json"));
}

std::shared_ptr<Material> Material::Find(std::string_view name) {
  static std::map<std::string, std::shared_ptr<Material>, std::less<>> materials;
  const auto found = materials.find(name);
  if (found != materials.end()) return found->second;
  auto material = Load(std::string(name));
  if (!material) {
    Log::Error("There is no material \"{}\"", name);
    // This result is not cached, so a later request looks for the file again.
    return Plain();
  }
  return materials.emplace(name, material).first->second;
}

const std::shared_ptr<Material>& Material::Plain() {
  static const auto plain = std::make_shared<Material>(Look::All().front(), "Sprite");
  return plain;
}

Vec4* Material::ValueOf(std::string_view property) {
  for (std::size_t i = 0; i < _look->Properties.size(); ++i)
    if (_look->Properties[i].Name == property) return &_values[i];
  return nullptr;
}

bool Material::Has(std::string_view property) const { return property == PictureProperty || ValueOf(property); }

Vec4 Material::GetVector(std::string_view property) const {
  const Vec4* value = ValueOf(property);
  return value ? *value : Vec4();
}

void Material::SetVector(std::string_view property, Vec4 value) {
  if (Vec4* place = ValueOf(property)) *place = value;
}

Color Material::GetColor(std::string_view property) const {
  const Vec4 value = GetVector(property);
  return {value.x, value.y, value.z, value.w};
}

void Material::SetColor(std::string_view property, Color color) {
  SetVector(property, {color.r, color.g, color.b, color.a});
}

float Material::GetFloat(std::string_view property) const { return GetVector(property).x; }
void Material::SetFloat(std::string_view property, float value) { SetVector(property, {value, 0, 0, 0}); }

std::shared_ptr<Texture> Material::GetTexture(std::string_view property) const {
  return property == PictureProperty ? _texture : nullptr;
}

void Material::SetTexture(std::string_view property, std::shared_ptr<Texture> texture) {
  if (property == PictureProperty) _texture = std::move(texture);
}

void Material::SetKeyword(std::string_view keyword, bool on) {
  // Bit i stands for Keyword(i) in the shader: the sixth keyword of "Dissolve" has i = 5 and sets
  // 32.
  for (std::size_t i = 0; i < _look->Keywords.size(); ++i)
    if (_look->Keywords[i] == keyword) _keywords = on ? _keywords | 1u << i : _keywords & ~(1u << i);
}

// Compares only the slots that the look uses, and textures by identity. Names don't matter.
bool Material::LooksLike(const Material& other) const {
  return this == &other ||
         (_look == other._look && _keywords == other._keywords && _texture == other._texture &&
          std::equal(_values.begin(), _values.begin() + _look->Properties.size(), other._values.begin()));
}

}  // namespace Engine
