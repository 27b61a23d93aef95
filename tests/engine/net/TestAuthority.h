#pragma once
#include <filesystem>
#include <memory>
#include <string>

// An authority that signs certificates for test servers.
class TestAuthority {
 public:
  TestAuthority();
  ~TestAuthority();
  TestAuthority(const TestAuthority&) = delete;
  TestAuthority& operator=(const TestAuthority&) = delete;

  std::string Certificate() const;  // PEM
  // Makes a certificate for a host name or an IP address, in two PEM files in the data folder. It began 1000 days ago
  // and ends in `daysLeft` days, which may be negative.
  struct Issued {
    std::filesystem::path Certificate, Key;
  };
  Issued Issue(const std::string& host, int daysLeft = 1000) const;

 private:
  struct Identity;
  std::unique_ptr<Identity> _identity;
};
