#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/draw/Camera.h"
#include "engine/draw/Picture.h"

// The command-line options by name.
using Options = std::map<std::string, std::string>;

std::vector<std::string> Split(const std::string& text);
Engine::Camera& AddCamera(float unitsAcross, Engine::Color background);

// Each draws one row of frames per clip or effect, and prints which row is which.
Engine::Picture DrawClips(const std::vector<std::string>& figures, Options& options);
Engine::Picture DrawEffects(const std::vector<std::string>& templates, Options& options);
