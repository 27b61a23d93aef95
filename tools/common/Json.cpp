// Boost's JSON library is only headers; this is its one compiled copy for the tools.
#include <boost/json/src.hpp>
