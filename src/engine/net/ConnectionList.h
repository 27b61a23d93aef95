#pragma once
#include <cstddef>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <unordered_map>

namespace Engine {

// The open connections of a listener, by the client's address. When there are too many, it closes the one that has been
// quiet for longest among those of the address that has most. So nobody can keep others out.
class ConnectionList : public std::enable_shared_from_this<ConnectionList> {
 public:
  explicit ConnectionList(std::size_t most) : _most(most) {}

  // Keep it as long as the connection is open.
  class Entry {
   public:
    ~Entry();
    void Use();  // the client has sent something

    std::function<void()> Close;

   private:
    friend ConnectionList;
    std::weak_ptr<ConnectionList> _all;
    std::string _address;
    std::list<Entry*>::iterator _place;
  };
  std::unique_ptr<Entry> Add(const std::string& address, std::function<void()> close);

 private:
  void CloseOne();

  const std::size_t _most;
  std::size_t _count = 0;
  std::unordered_map<std::string, std::list<Entry*>> _byAddress;  // the quietest first
};

}  // namespace Engine
