#pragma once
#include <exception>

#include "engine/base/Action.h"

// Tells the player about saves that cannot be read or written, and how to mend that.
namespace SaveAlerts {

void StartFails(const std::exception& reason, const Engine::Action<>& tryAgain);
void SavingFails();

}  // namespace SaveAlerts
