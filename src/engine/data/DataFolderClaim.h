#pragma once

namespace Engine {

// Claims the data folder for this process until the claim is destroyed or the process ends, however it ends.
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
