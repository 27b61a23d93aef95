#pragma once
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "support/EngineTest.h"

// Compares with the wanted picture in tests/pictures. A test that is run with KNOTWELL_PICTURES=write keeps what it
// sees as wanted: look at it before it is committed.
void ExpectLooksLike(const std::string& name, const Engine::Picture& seen);

// Draws small scenes.
class PictureTest : public EngineTest {
 public:
  static Engine::Window& Window();  // one serves all tests of a program

 protected:
  PictureTest();

  void SetWindow(int width, int height);
  // What the game shows now.
  Engine::Picture Shoot() { return Engine::Drawing::Current().Shoot(); }
  void ExpectLooksLike(const std::string& name) { ::ExpectLooksLike(name, Shoot()); }
};
