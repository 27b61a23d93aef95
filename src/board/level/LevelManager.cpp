#include "board/level/LevelManager.h"

void LevelManager::OnCreated() { ManagerBase::OnCreated(); }

void LevelManager::OnStarted() {}

void LevelManager::Initialize() { SetInitializationCompleted(); }

void LevelManager::ResetStaticVariables() { LevelUniqueId = 0; }

void LevelManager::PrepareEndlessLeagueLevels() {}
