/*
 * Splits URLs with libcurl's parser and puts host and port together again. Of first passes the URL
 * through ToHttp, so WebSocket URLs are read as http or https and get their usual ports.
 */
#include "engine/net/NetAddress.h"

#include <curl/curl.h>

#include "engine/base/Format.h"

namespace Engine {

namespace {
// Returns an empty text for a part that the URL lacks. A missing port is filled in by its scheme,
// 443 or 80.
std::string PartOf(CURLU* url, CURLUPart part) {
  char* text = nullptr;
  if (curl_url_get(url, part, &text, CURLU_DEFAULT_PORT) != CURLUE_OK) return {};
  const std::string copy = text;
  curl_free(text);
  return copy;
}
}  // namespace

std::string NetAddress::HostAndPort() const {
  const std::string host = Host.find(':') == std::string::npos ? Host : "[" + Host + "]";
  return Port == (IsEncrypted ? 443 : 80) ? host : Format("{}:{}", host, Port);
}

// Read by libcurl, so that the address that was checked is the one that libcurl connects to.
std::optional<NetAddress> NetAddress::Of(const std::string& url) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), curl_url_cleanup);
  if (curl_url_set(parsed.get(), CURLUPART_URL, ToHttp(url).c_str(), 0) != CURLUE_OK) return std::nullopt;
  const std::string scheme = PartOf(parsed.get(), CURLUPART_SCHEME);
  if (scheme != "http" && scheme != "https") return std::nullopt;
  NetAddress address{.IsEncrypted = scheme == "https", .Host = PartOf(parsed.get(), CURLUPART_HOST)};
  // libcurl leaves the brackets around an IPv6 host. They are taken off here, and HostAndPort puts
  // them back.
  if (address.Host.starts_with('[')) address.Host = address.Host.substr(1, address.Host.size() - 2);
  address.Port = std::atoi(PartOf(parsed.get(), CURLUPART_PORT).c_str());
  address.Target = PartOf(parsed.get(), CURLUPART_PATH);
  if (const std::string query = PartOf(parsed.get(), CURLUPART_QUERY); !query.empty()) address.Target += "?" + query;
  return address;
}

std::string ToHttp(const std::string& url) { return url.starts_with("ws") ? "http" + url.substr(2) : url; }

}  // namespace Engine
