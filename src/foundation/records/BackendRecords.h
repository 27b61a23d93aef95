#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/base/Format.h"

// What answers of the backend have in common.
namespace Game::Common {

struct BackendStatusMessage {
  int statusCode = -1;
  std::string statusMsg;
  bool available = false;

  std::string ToString() const {
    return Engine::Format("StatusCode : {0}, StatusMsg : {1}, Available : {2}", statusCode, statusMsg, available);
  }
  BOOST_DESCRIBE_CLASS(BackendStatusMessage, (), (statusCode, statusMsg, available), (), ())
};

// So many times a gift of `value`; the key is the word for its kind.
struct BackendRewardData {
  std::string key;
  int value = 0;
  int count = 0;

  bool operator==(const BackendRewardData&) const = default;
  BOOST_DESCRIBE_CLASS(BackendRewardData, (), (key, value, count), (), ())
};

// A product of an offer. The store knows it by its Android key.
struct IapKey {
  std::string id, android_key, ios_key, name, price;

  bool operator==(const IapKey&) const = default;
  BOOST_DESCRIBE_CLASS(IapKey, (), (id, android_key, ios_key, name, price), (), ())
};

}  // namespace Game::Common
