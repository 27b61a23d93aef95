#pragma once
#include <string>
#include <vector>

#include "engine/frame/Loop.h"
#include "foundation/Names.h"

// A social network of made-up people, inside the game. It stands where the client library of a real one would: the
// player logs in by choosing one of them, and the others are the player's friends.
class LocalSocialNetwork : public Engine::Service {
 public:
  struct Person {
    std::string id, name;
    BOOST_DESCRIBE_CLASS(Person, (), (id, name), (), ())
  };

  explicit LocalSocialNetwork(Engine::Loop& loop);
  static LocalSocialNetwork& Current() { return Engine::Loop::Of<LocalSocialNetwork>(); }

  const std::vector<Person>& People() const { return _people; }

  // Shows the people to choose from. `done` receives whether the player chose one.
  void LogIn(const Action<bool>& done);
  void LogOut();
  // The log-in lasts until LogOut, also over restarts.
  bool IsLoggedIn() const { return !UserId().empty(); }
  std::string UserId() const;
  std::string Token() const;  // proves to the backend who has logged in; each server has one of its own

  // The player types this code on another device to be the same person there, with the same progress. Empty without a
  // log-in, and while the backend keeps no saves for other devices.
  std::string DeviceCode() const;
  static bool HasOtherDevices();
  // Takes over the code of another device. Returns the id of its person, or nothing if the code is wrong.
  std::string UseDeviceCode(std::string_view code);
  bool HasTypedCode() const { return !_typedSecret.empty(); }
  void KeepTypedCode();  // once it has led to a game, which goes on with it

  // Answers "me?fields=..." and "ID?fields=..." with the person as JSON, or with the friends when the first field is
  // "friends". The answer is empty for anything else. `done` is called in a later frame.
  void Get(const std::string& query, const Action<std::string>& done) const;

 private:
  std::string Answer(const std::string& query) const;
  const std::string& Secret() const;

  std::vector<Person> _people;
  std::string _typedSecret;  // of another device's code, until it has led to a game
};
