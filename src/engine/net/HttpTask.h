#pragma once
#include "engine/net/Http.h"

namespace Engine {

// Sends an HTTP request and waits for its response.
Task<HttpAnswer> FetchHttp(HttpRequest request);

}  // namespace Engine
