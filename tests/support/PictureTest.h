#pragma once
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "support/EngineTest.h"

// Draws small scenes and compares them with the wanted pictures in tests/pictures. A test that is run with
// KNOTWELL_PICTURES=write keeps what it sees as wanted: look at it before it is committed.
class PictureTest : public EngineTest {
 protected:
  PictureTest();

  static Engine::Window& Window();
  void SetWindow(int width, int height);
  // What the game shows now.
  Engine::Picture Shoot() { return Engine::Drawing::Current().Shoot(); }
  void ExpectLooksLike(const std::string& name) { ExpectLooksLike(name, Shoot()); }
  void ExpectLooksLike(const std::string& name, const Engine::Picture& seen);
};
