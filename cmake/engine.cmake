file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/engine/*.cpp)
add_library(engine OBJECT ${sources})
target_include_directories(engine PUBLIC ${CMAKE_SOURCE_DIR}/src)
target_precompile_headers(engine PRIVATE ${CMAKE_SOURCE_DIR}/src/precompiled.h)
pkg_check_modules(SCREEN REQUIRED IMPORTED_TARGET sdl2 glesv2)
pkg_check_modules(PICTURES REQUIRED IMPORTED_TARGET libpng libjpeg)
find_package(SQLite3 REQUIRED)
target_link_libraries(engine PUBLIC Threads::Threads Boost::headers OpenSSL::Crypto SQLite::SQLite3
                      PkgConfig::SCREEN PkgConfig::PICTURES)
