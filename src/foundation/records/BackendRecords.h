#pragma once
#include <optional>
#include <string>

#include "engine/base/Describe.h"
#include "engine/base/Format.h"

// Records that several backend responses share.
namespace Game::Common {

// The status fields of a backend response.
struct BackendStatusMessage {
  int statusCode = -1;
  std::string statusMsg;
  bool available = false;

  std::string ToString() const {
    return Engine::Format("StatusCode : {0}, StatusMsg : {1}, Available : {2}", statusCode, statusMsg, available);
  }
  BOOST_DESCRIBE_CLASS(BackendStatusMessage, (), (statusCode, statusMsg, available), (), ())
};

// Whether the backend has done what it was asked for. Any other answer is treated like one that never came.
template <class T>
bool IsAccepted(bool isReceived, const T& answer) {
  return isReceived && answer.statusCode == 0;
}

// Whether the backend has accepted or refused a change. Empty if the answer was lost or tells nothing: the codes of
// refusals are small numbers. Then the change may have been made.
template <class T>
std::optional<bool> ReadVerdict(const T& answer) {
  constexpr int highestCode = 9999;
  if (answer.statusCode < 0 || answer.statusCode > highestCode) return std::nullopt;
  return answer.statusCode == 0;
}

// A reward from the backend: `count` times `value` of the type that `key` names.
struct BackendRewardData {
  std::string key;
  int value = 0;
  int count = 0;

  bool operator==(const BackendRewardData&) const = default;
  BOOST_DESCRIBE_CLASS(BackendRewardData, (), (key, value, count), (), ())
};

// A product of an offer. Its id in the store is the Android key.
struct IapKey {
  std::string id, android_key, ios_key, name, price;

  bool operator==(const IapKey&) const = default;
  BOOST_DESCRIBE_CLASS(IapKey, (), (id, android_key, ios_key, name, price), (), ())
};

}  // namespace Game::Common
