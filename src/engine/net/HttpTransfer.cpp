/*
 * Sets up one libcurl easy handle for a request and gathers what comes back into an answer. The
 * constructor sets the options; libcurl then calls ReceiveHeader with header lines and ReceiveBody
 * with pieces of the body, which go to memory or, for a successful download, to a part file. At
 * the end TakeAnswer turns libcurl's result into a failure or completes the answer, and the part
 * file is renamed to its final name. A failure noted while receiving outranks the code that
 * libcurl reports.
 */
#include "engine/net/HttpTransfer.h"

#include <unistd.h>

#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace Engine {

namespace {
// libcurl calls this with its new SSL_CTX before the handshake. `trust` is the pointer set as
// CURLOPT_SSL_CTX_DATA, which _trust keeps alive.
CURLcode TrustAuthorities(CURL*, void* context, void* trust) {
  static_cast<const NetTrust*>(trust)->AddAuthoritiesTo(static_cast<SSL_CTX*>(context));
  return CURLE_OK;
}

// Gives libcurl a member that takes the received text and returns how much of it is accepted.
template <auto Member>
std::size_t Forward(char* bytes, std::size_t, std::size_t count, void* transfer) {
  // The skipped size argument is 1 by libcurl's definition, so `count` is the length in bytes.
  return (static_cast<HttpTransfer*>(transfer)->*Member)({bytes, count});
}
}  // namespace

// The handle keeps `this` and pointers to _error and the request's body, so the object must stay
// at one place in memory until the handle is cleaned up.
HttpTransfer::HttpTransfer(std::uint64_t id, HttpRequest request, bool isEncrypted,
                           std::shared_ptr<const NetTrust> trust)
    : Id(id), _request(std::move(request)), _trust(std::move(trust)) {
  curl_easy_setopt(_handle, CURLOPT_PRIVATE, this);
  curl_easy_setopt(_handle, CURLOPT_URL, _request.Address.c_str());
  // Without this libcurl may use signals to end a slow name look-up, which does not go together
  // with several threads.
  curl_easy_setopt(_handle, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(_handle, CURLOPT_QUICK_EXIT, 1L);  // do not wait for a name look-up that was given up
  // libcurl takes 0 as no limit, so the least is 1 ms. A Timeout of 2.5 becomes 2500.
  curl_easy_setopt(_handle, CURLOPT_TIMEOUT_MS, std::max(1L, std::lround(_request.Timeout * 1000)));
  curl_easy_setopt(_handle, CURLOPT_ACCEPT_ENCODING, "");  // all that libcurl can decompress
  // This works on the size that the server states. A response may state none, or that of the
  // compressed body, so ReceiveBody counts as well.
  curl_easy_setopt(_handle, CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(_request.LargestAnswer));
  curl_easy_setopt(_handle, CURLOPT_ERRORBUFFER, _error);
  curl_easy_setopt(_handle, CURLOPT_WRITEFUNCTION, &Forward<&HttpTransfer::ReceiveBody>);
  curl_easy_setopt(_handle, CURLOPT_WRITEDATA, this);
  curl_easy_setopt(_handle, CURLOPT_HEADERFUNCTION, &Forward<&HttpTransfer::ReceiveHeader>);
  curl_easy_setopt(_handle, CURLOPT_HEADERDATA, this);
  SetMethod();
  SetHeaders();
  SetSecurity(isEncrypted);
}

// The handle goes before the header list that it points to. SaveDownload closes the file, so one
// that is still open belongs to a transfer that failed or was stopped, and its part file is
// removed.
HttpTransfer::~HttpTransfer() {
  curl_easy_cleanup(_handle);
  curl_slist_free_all(_headers);
  if (!_download.is_open()) return;
  _download.close();
  std::error_code ignored;
  std::filesystem::remove(PartFile(), ignored);
}

HttpTransfer& HttpTransfer::Of(CURL* handle) {
  HttpTransfer* transfer = nullptr;
  curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
  return *transfer;
}

// A body makes libcurl send a POST, whatever the method is. So PUT with a body is set up as a POST
// and then renamed by the custom method, DELETE without one is a renamed GET, and a plain GET or
// POST needs no renaming.
void HttpTransfer::SetMethod() {
  const std::string& method = _request.Method;
  if (method == "POST" || !_request.Body.empty()) {
    // The size is given because the body may contain zero bytes. libcurl does not copy the body
    // but reads it from _request while sending.
    curl_easy_setopt(_handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.Body.size()));
    curl_easy_setopt(_handle, CURLOPT_POSTFIELDS, _request.Body.data());
  }
  if (method == "HEAD") curl_easy_setopt(_handle, CURLOPT_NOBODY, 1L);
  // A custom method would also be sent to the address of a redirect that asks for GET.
  const bool isCustom = method != "HEAD" && method != (_request.Body.empty() ? "GET" : "POST") && method != "POST";
  if (isCustom) curl_easy_setopt(_handle, CURLOPT_CUSTOMREQUEST, method.c_str());
}

void HttpTransfer::SetHeaders() {
  const auto add = [this](const std::string& line) { _headers = curl_slist_append(_headers, line.c_str()); };
  for (const HttpHeader& header : _request.Headers) add(header.Name + ": " + header.Value);
  // Without this line libcurl waits a second before a large body. It would sign the line, though, but not send it.
  if (!_request.Body.empty() && !_request.Signature) add("Expect:");
  if (const auto& signature = _request.Signature) {
    const std::string service = Format("aws:amz:{}:{}", signature->Region, signature->Service);
    curl_easy_setopt(_handle, CURLOPT_AWS_SIGV4, service.c_str());
    curl_easy_setopt(_handle, CURLOPT_USERNAME, signature->KeyId.c_str());
    curl_easy_setopt(_handle, CURLOPT_PASSWORD, signature->Secret.c_str());
    // The token has to be in the list before libcurl signs the request, since the signature covers
    // it.
    if (!signature->Token.empty()) add("X-Amz-Security-Token: " + signature->Token);
  }
  curl_easy_setopt(_handle, CURLOPT_HTTPHEADER, _headers);
}

// A plain request follows no redirect, as CURLOPT_FOLLOWLOCATION stays off for it. An encrypted
// one follows up to 8, and to https only.
void HttpTransfer::SetSecurity(bool isEncrypted) {
  curl_easy_setopt(_handle, CURLOPT_PROTOCOLS_STR, isEncrypted ? "https" : "http");
  curl_easy_setopt(_handle, CURLOPT_REDIR_PROTOCOLS_STR, "https");
  if (isEncrypted) {
    curl_easy_setopt(_handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(_handle, CURLOPT_MAXREDIRS, 8L);
    curl_easy_setopt(_handle, CURLOPT_SSLVERSION, CURL_SSLVERSION_TLSv1_2);  // or newer
    if (_trust->Authorities.empty()) return;
    curl_easy_setopt(_handle, CURLOPT_SSL_CTX_FUNCTION, &TrustAuthorities);
    curl_easy_setopt(_handle, CURLOPT_SSL_CTX_DATA, _trust.get());
  } else {
    curl_easy_setopt(_handle, CURLOPT_PROXY, "");
  }
}

std::size_t HttpTransfer::ReceiveHeader(std::string_view line) {
  if (line.starts_with("HTTP/")) _answer.Headers.clear();  // those before belong to a redirect
  _hasAllHeaders = line == "\r\n" || line == "\n";
  const std::size_t colon = line.find(':');
  if (colon != std::string_view::npos)
    _answer.Headers.push_back({std::string(line.substr(0, colon)), std::string(Trim(line.substr(colon + 1)))});
  return line.size();
}

// Counts the bytes after decompression; exactly LargestAnswer bytes are still accepted. The
// failure is noted before 0 is returned, so FailureOf reports it and not libcurl's general write
// error.
std::size_t HttpTransfer::ReceiveBody(std::string_view part) {
  if (!SavesBody()) {
    _answer.Body += part;
  } else {
    if (!_download.is_open()) _download.open(PartFile(), std::ios::binary | std::ios::trunc);
    if (!_download.write(part.data(), static_cast<std::streamsize>(part.size())))
      _answer.Failure = HttpFailure::NotSaved;
  }
  _received += part.size();
  if (_received > _request.LargestAnswer) _answer.Failure = HttpFailure::TooLarge;
  return _answer.Failure == HttpFailure::None ? part.size() : 0;  // less than the size stops the transfer
}

// The body of an error, say with status 404, stays in memory, so it does not end up in the
// downloaded file. The status is known here because the headers come before the body.
bool HttpTransfer::SavesBody() const {
  long status = 0;
  curl_easy_getinfo(_handle, CURLINFO_RESPONSE_CODE, &status);
  return !_request.Download.empty() && status >= 200 && status < 300;
}

// Two transfers to the same file get different names: "map.png" with Id 7 is "map.png.part7". It
// lies beside the target, so the rename stays within one directory.
std::filesystem::path HttpTransfer::PartFile() const { return Format("{}.part{}", _request.Download.string(), Id); }

void HttpTransfer::SaveDownload() {
  // A response with an empty body has not opened the file in ReceiveBody, yet an empty file must
  // result.
  if (!_download.is_open()) _download.open(PartFile(), std::ios::binary | std::ios::trunc);
  // Closing writes out what is still buffered and may fail, so the state of the stream is checked
  // only after it.
  _download.close();
  std::error_code error;
  if (_download) std::filesystem::rename(PartFile(), _request.Download, error);
  if (!_download || error) _answer.Failure = HttpFailure::NotSaved;
}

HttpFailure HttpTransfer::FailureOf(CURLcode result) const {
  if (_answer.Failure != HttpFailure::None) return _answer.Failure;
  // OpenPrivateSocket refuses public addresses, which libcurl reports as a failed connection. With
  // a private address among those found, a server was really tried, and the failure is an ordinary
  // one.
  if (result == CURLE_COULDNT_CONNECT && HasPublicAddress && !HasPrivateAddress) return HttpFailure::NeedsHttps;
  switch (result) {
    // Success without the blank line behind the headers is no complete response.
    case CURLE_OK: return _hasAllHeaders ? HttpFailure::None : HttpFailure::NotReached;
    case CURLE_OPERATION_TIMEDOUT: return HttpFailure::TimedOut;
    case CURLE_PEER_FAILED_VERIFICATION: return HttpFailure::Certificate;
    case CURLE_FILESIZE_EXCEEDED: return HttpFailure::TooLarge;
    default: return HttpFailure::NotReached;
  }
}

// To be called once, after the transfer has ended, as it moves the answer out. SaveDownload may
// still set a failure, so it comes before the check. A failed answer carries the failure alone,
// without a partial body.
HttpAnswer HttpTransfer::TakeAnswer(CURLcode result) {
  _answer.Failure = FailureOf(result);
  if (_answer.Failure == HttpFailure::None && SavesBody()) SaveDownload();
  const char* address = nullptr;
  // The address after redirects, so Host names the server that has answered in the end.
  curl_easy_getinfo(_handle, CURLINFO_EFFECTIVE_URL, &address);
  const std::string host = NetAddress::Of(address ? address : "").value_or(NetAddress()).Host;
  if (_answer.Failure == HttpFailure::Certificate) Log::Warning("The certificate of {} is refused: {}", host, _error);
  if (_answer.Failure != HttpFailure::None) return {.Failure = _answer.Failure};
  long status = 0;
  curl_easy_getinfo(_handle, CURLINFO_RESPONSE_CODE, &status);
  _answer.Status = static_cast<int>(status);
  _answer.Host = host;
  return std::move(_answer);
}

}  // namespace Engine
