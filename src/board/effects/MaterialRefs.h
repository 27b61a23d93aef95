/*
 * Groups shared pointers to materials in one described record. Copying the record shares the
 * materials and does not duplicate them.
 */
#pragma once
#include <memory>

#include "engine/base/Describe.h"
#include "engine/draw/Material.h"

// The materials that board items share.
struct MaterialRefs {
  std::shared_ptr<Engine::Material> defaultSpriteMat;
  std::shared_ptr<Engine::Material> colorBlasterSpriteMat;  // the glow while two colour blasters charge
  std::shared_ptr<Engine::Material> invaderDissolveMat, invaderShineMat;
  std::shared_ptr<Engine::Material> m_Sprite_ReceiveShadows_Default, m_Sprite_ReceiveShadows_OnTop;

  // Code that walks the description sees just the members listed here, so a new material must be
  // added to this list as well.
  BOOST_DESCRIBE_CLASS(MaterialRefs, (),
                       (defaultSpriteMat, colorBlasterSpriteMat, invaderDissolveMat, invaderShineMat,
                        m_Sprite_ReceiveShadows_Default, m_Sprite_ReceiveShadows_OnTop),
                       (), ())
};
