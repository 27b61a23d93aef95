#pragma once
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "support/EngineTest.h"

// Compares with the reference picture in tests/pictures. With KNOTWELL_PICTURES=write the test saves a new reference
// instead; check it before committing.
void ExpectLooksLike(const std::string& name, const Engine::Picture& seen);

// A fixture that renders small scenes.
class PictureTest : public EngineTest {
 public:
  static Engine::Window& Window();  // shared by all tests of a program

 protected:
  PictureTest();

  void SetWindow(int width, int height);
  // Takes a screenshot.
  Engine::Picture Shoot() { return Engine::Drawing::Current().Shoot(); }
  void ExpectLooksLike(const std::string& name) { ::ExpectLooksLike(name, Shoot()); }
};
