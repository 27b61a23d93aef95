/*
 * Compares the routes and the templates from both sides: a route with an id must find its
 * template, and a template in the catalog must load and carry the component that its kind of
 * screen needs.
 */
#include "engine/assets/Templates.h"
#include "support/EngineTest.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/AIndependentUIPanel.h"

namespace {

class ScreenCatalogTest : public EngineTest {};

TEST_F(ScreenCatalogTest, EveryRouteHasATemplate) {
  const ScreenCatalog catalog;
  for (const ScreenRoute* route : ScreenRoute::All()) {
    const std::string id(route->ScreenId());
    // A route without an id has no template to look for.
    if (!id.empty()) EXPECT_TRUE(catalog.FindPath(id)) << id << " has a route but no template";
  }
}

TEST_F(ScreenCatalogTest, EveryTemplateHasAScreenOnItsRoot) {
  const ScreenCatalog catalog;
  const std::vector<std::string> independent = catalog.Ids(ScreenCreation::Independent);
  for (const std::string& id : catalog.Ids()) {
    const Ref<Object> root = Engine::Templates::Find(*catalog.FindPath(id));
    // Stops here, since the checks below read the root.
    ASSERT_TRUE(root) << id;
    if (std::find(independent.begin(), independent.end(), id) != independent.end())
      EXPECT_TRUE(root->Get<IIndependentUI>()) << id;
    else
      EXPECT_TRUE(root->Get<UIScreen>()) << id << " is no screen: move it into a folder named parts";
  }
}

}  // namespace
