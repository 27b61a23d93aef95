#pragma once
#include <atomic>
#include <string>
#include <vector>

#include "board/replay/ErrorReport.h"
#include "engine/objects/Component.h"

// Writes the error report of a level to a file in the data folder when the level ends or an error is logged.
class ErrorReportFiles : public Component {
 public:
  static constexpr const char* Folder = "error-reports";
  static constexpr std::size_t MostFiles = 20;

  static std::vector<std::string> List();  // the oldest first
  // Takes a name of the list or a path, or nothing for the newest report. Throws when there is no readable report.
  static ErrorReport::Json Read(const std::string& name);

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void Write();

  std::string _fileName;  // of the current level, once it has been written
  int _logListener = 0;
  std::atomic<bool> _hasError = false;  // any thread may log

  BOOST_DESCRIBE_CLASS(ErrorReportFiles, (Component), (), (), ())
};
