/*
 * Holds the shared materials and colors for level numbers as plain data, with no logic of its own.
 * The 27 materials form nine groups of three: single, outer and inner labels for menus, the same
 * for the level and the same for titles, with a normal, hard and very hard variant in each group.
 * The struct does not choose between them, so picking a group and a variant is left to the code
 * that reads it.
 */
#pragma once
#include <memory>

#include "engine/base/Describe.h"
#include "engine/draw/Material.h"

namespace Game::Common {

// The fonts of a level's number for each difficulty: in menus, in the level and in titles. "Outer" and "inner" are for
// two labels that are stacked.
struct UILevelFontConstants {
  // A shared_ptr starts out null, so a material is missing until something assigns it. Copying the
  // struct shares the materials instead of duplicating them.
  std::shared_ptr<Engine::Material> normalLevelFontMaterial, hardLevelFontMaterial, veryHardLevelFontMaterial;
  std::shared_ptr<Engine::Material> outerNormalLevelFontMaterial, outerHardLevelFontMaterial,
      outerVeryHardLevelFontMaterial;
  std::shared_ptr<Engine::Material> innerNormalLevelFontMaterial, innerHardLevelFontMaterial,
      innerVeryHardLevelFontMaterial;
  std::shared_ptr<Engine::Material> inGameNormalLevelFontMaterial, inGameHardLevelFontMaterial,
      inGameVeryHardLevelFontMaterial;
  std::shared_ptr<Engine::Material> inGameOuterNormalLevelFontMaterial, inGameOuterHardLevelFontMaterial,
      inGameOuterVeryHardLevelFontMaterial;
  std::shared_ptr<Engine::Material> inGameInnerNormalLevelFontMaterial, inGameInnerHardLevelFontMaterial,
      inGameInnerVeryHardLevelFontMaterial;
  std::shared_ptr<Engine::Material> titleNormalLevelFontMaterial, titleHardLevelFontMaterial,
      titleVeryHardLevelFontMaterial;
  std::shared_ptr<Engine::Material> titleOuterNormalLevelFontMaterial, titleOuterHardLevelFontMaterial,
      titleOuterVeryHardLevelFontMaterial;
  std::shared_ptr<Engine::Material> titleInnerNormalLevelFontMaterial, titleInnerHardLevelFontMaterial,
      titleInnerVeryHardLevelFontMaterial;
  // The colors differ by difficulty but not by place, so menus, level and titles have no separate
  // values here.
  Engine::Color normalLevelFontColor, hardLevelFontColor, veryHardLevelFontColor;

  // Boost.Describe knows the members named here and no others, so a new field must be added to
  // this list too. The two empty pairs at the end stand for protected and private members.
  BOOST_DESCRIBE_CLASS(UILevelFontConstants, (),
                       (normalLevelFontMaterial, hardLevelFontMaterial, veryHardLevelFontMaterial,
                        outerNormalLevelFontMaterial, outerHardLevelFontMaterial, outerVeryHardLevelFontMaterial,
                        innerNormalLevelFontMaterial, innerHardLevelFontMaterial, innerVeryHardLevelFontMaterial,
                        inGameNormalLevelFontMaterial, inGameHardLevelFontMaterial, inGameVeryHardLevelFontMaterial,
                        inGameOuterNormalLevelFontMaterial, inGameOuterHardLevelFontMaterial,
                        inGameOuterVeryHardLevelFontMaterial, inGameInnerNormalLevelFontMaterial,
                        inGameInnerHardLevelFontMaterial, inGameInnerVeryHardLevelFontMaterial,
                        titleNormalLevelFontMaterial, titleHardLevelFontMaterial, titleVeryHardLevelFontMaterial,
                        titleOuterNormalLevelFontMaterial, titleOuterHardLevelFontMaterial,
                        titleOuterVeryHardLevelFontMaterial, titleInnerNormalLevelFontMaterial,
                        titleInnerHardLevelFontMaterial, titleInnerVeryHardLevelFontMaterial, normalLevelFontColor,
                        hardLevelFontColor, veryHardLevelFontColor),
                       (), ())
};

}  // namespace Game::Common
