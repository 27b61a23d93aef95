#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/draw/Camera.h"
#include "engine/draw/Picture.h"

// What the command line says, by the name of the option.
using Options = std::map<std::string, std::string>;

std::vector<std::string> Split(const std::string& text);
Engine::Camera& AddCamera(float unitsAcross, Engine::Color background);

// Both give one row of pictures for each thing, and tell which row is which.
Engine::Picture DrawClips(const std::vector<std::string>& figures, Options& options);
Engine::Picture DrawEffects(const std::vector<std::string>& templates, Options& options);
