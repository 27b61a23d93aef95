#pragma once

// Collects every SaveManager::SaveClass call of its scope and writes the classes together when the scope ends, so a
// crash leaves either all of those changes or none.
class SaveTransaction {
 public:
  SaveTransaction();
  ~SaveTransaction();
  SaveTransaction(const SaveTransaction&) = delete;
  SaveTransaction& operator=(const SaveTransaction&) = delete;
};
