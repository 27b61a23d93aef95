#include "engine/assets/AssetFile.h"
#include "engine/assets/Templates.h"
#include "engine/base/Folders.h"
#include "engine/data/JsonValue.h"
#include "support/EngineTest.h"

using namespace Engine;

namespace {

class AssetsTest : public EngineTest {};

// An error in a template is logged with its file, object and field, which fails the test.
TEST_F(AssetsTest, EveryTemplateCanBeRead) {
  for (const std::string& path : Templates::List()) EXPECT_TRUE(Templates::Find(path)) << path;
}

TEST_F(AssetsTest, EveryJsonFileIsJson) {
  for (const std::string& path : ListAssets(AssetRoot(), "", ".json")) {
    JsonValue value;
    std::string error;
    EXPECT_TRUE(ParseJson(*ReadAssetFile(AssetRoot() / (path + ".json")), value, error)) << path << ": " << error;
  }
}

}  // namespace
