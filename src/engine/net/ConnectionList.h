#pragma once
#include <cstddef>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <unordered_map>

namespace Engine {

// The open connections of a listener, by the client's address. When there are too many, or their requests and answers
// take too much memory, it closes the one that has been quiet for longest among those of the address that has most. So
// nobody can keep others out.
class ConnectionList : public std::enable_shared_from_this<ConnectionList> {
  struct Client;

 public:
  ConnectionList(std::size_t most, std::size_t mostBytes) : _most(most), _mostBytes(mostBytes) {}

  // Keep it as long as the connection is open.
  class Entry {
   public:
    ~Entry();
    void Use();                               // something was sent or received
    void Belong(const std::string& address);  // from now on the client has another address
    // How large the request or the answers are that are on their way. Small ones do not count, because the number of
    // connections limits them.
    void Hold(std::size_t bytes);

    std::function<void()> Close;
    bool IsAwaited = false;  // the host has the request, and closing the connection would free no memory

   private:
    friend ConnectionList;
    std::weak_ptr<ConnectionList> _all;
    Client* _client = nullptr;
    std::list<Entry*>::iterator _place;
    std::size_t _bytes = 0;
  };
  std::unique_ptr<Entry> Add(const std::string& address, std::function<void()> close);

 private:
  struct Client {
    std::string Address;
    std::list<Entry*> Entries;  // the quietest first
    std::size_t Bytes = 0;
  };

  void CloseOne();
  bool CloseOneWithBytes();
  void Count(Entry& entry, std::size_t bytes);

  const std::size_t _most, _mostBytes;
  std::size_t _count = 0, _bytes = 0;
  std::unordered_map<std::string, Client> _clients;  // by address
};

}  // namespace Engine
