#pragma once

namespace Engine {

// An exclusive lock on the data folder. It is held until the object is destroyed or the process ends, even by a crash.
class DataFolderClaim {
 public:
  DataFolderClaim();
  ~DataFolderClaim();
  DataFolderClaim(const DataFolderClaim&) = delete;
  DataFolderClaim& operator=(const DataFolderClaim&) = delete;

  bool IsHeldByAnother() const { return _isHeldByAnother; }

 private:
  int _folder;
  bool _isHeldByAnother;
};

}  // namespace Engine
