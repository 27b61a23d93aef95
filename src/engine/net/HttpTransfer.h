/*
 * Declares a request that runs on its own easy handle. The owner adds Handle() to a multi handle,
 * gets from a handle back to its object with Of, and fetches the result with TakeAnswer.
 */
#pragma once
#include <curl/curl.h>

#include <fstream>

#include "engine/net/Http.h"
#include "engine/net/NetTrust.h"

namespace Engine {

using HttpDone = std::function<void(HttpAnswer)>;

// One HTTP request as a libcurl transfer.
class HttpTransfer {
 public:
  HttpTransfer(std::uint64_t id, HttpRequest request, bool isEncrypted, std::shared_ptr<const NetTrust> trust);
  ~HttpTransfer();
  HttpTransfer(const HttpTransfer&) = delete;
  HttpTransfer& operator=(const HttpTransfer&) = delete;

  CURL* Handle() const { return _handle; }
  static HttpTransfer& Of(CURL* handle);
  HttpAnswer TakeAnswer(CURLcode result);

  // Also part of the part file's name, so transfers that run at the same time need different ones.
  const std::uint64_t Id;
  // Without encryption: what is known of the addresses that the name look-up has found.
  bool HasPrivateAddress = false, HasPublicAddress = false;

 private:
  void SetMethod();
  void SetHeaders();
  void SetSecurity(bool isEncrypted);
  std::size_t ReceiveHeader(std::string_view line);
  std::size_t ReceiveBody(std::string_view part);
  bool SavesBody() const;
  std::filesystem::path PartFile() const;
  void SaveDownload();
  HttpFailure FailureOf(CURLcode result) const;

  CURL* const _handle = curl_easy_init();
  // Must not change or move, since libcurl reads the body from it while sending.
  const HttpRequest _request;
  const std::shared_ptr<const NetTrust> _trust;
  curl_slist* _headers = nullptr;
  char _error[CURL_ERROR_SIZE] = {};
  HttpAnswer _answer;
  // Bytes of the body after decompression, whether kept in memory or written to the file.
  std::size_t _received = 0;
  bool _hasAllHeaders = false;
  std::ofstream _download;
};

}  // namespace Engine
