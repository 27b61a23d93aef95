#include "engine/storage/DataFolderClaim.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "engine/storage/Files.h"
#include "engine/storage/FilesLock.h"

namespace Engine {

DataFolderClaim::DataFolderClaim() : _folder(open(DataRoot().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
  if (_folder < 0) ThrowFileError("Cannot open the folder", DataRoot());
  // On a file system without locks the game still starts.
  _isHeldByAnother = flock(_folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

DataFolderClaim::~DataFolderClaim() { close(_folder); }

}  // namespace Engine
