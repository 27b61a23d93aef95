#pragma once

// Tells which answers still count when they arrive in another order than they were requested. One is out of date once
// that to a later request has come, or once the player has changed what it tells about.
class AnswerOrder {
 public:
  int NextRequest() { return ++_lastRequest; }
  bool IsLast(int request) const { return request == _lastRequest; }
  void NoteChange() { _oldest = _lastRequest + 1; }
  bool Counts(int request, bool isSuccess = true) {
    if (request < _oldest) return false;
    if (isSuccess) _oldest = request;
    return true;
  }

 private:
  int _lastRequest = 0, _oldest = 0;
};
