file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/engine/*.cpp)
add_library(engine OBJECT ${sources})
target_include_directories(engine PUBLIC ${CMAKE_SOURCE_DIR}/src)
target_precompile_headers(engine PRIVATE <precompiled.h>)
pkg_check_modules(SCREEN REQUIRED IMPORTED_TARGET sdl2 glesv2)
pkg_check_modules(PICTURES REQUIRED IMPORTED_TARGET libpng libjpeg)
pkg_check_modules(SOUND REQUIRED openal vorbisfile)
find_package(SQLite3 REQUIRED)
pkg_check_modules(TEXT REQUIRED IMPORTED_TARGET harfbuzz fribidi glib-2.0)
# Where the system keeps its fonts; the names in assets/text/fonts.json count from there.
find_path(FONTS fonts/opentype/dosis/Dosis-ExtraBold.otf PATHS ${CMAKE_SYSTEM_PREFIX_PATH} PATH_SUFFIXES share
  NO_DEFAULT_PATH REQUIRED)
set_source_files_properties(${CMAKE_SOURCE_DIR}/src/engine/text/FontFile.cpp PROPERTIES
  COMPILE_DEFINITIONS "KNOTWELL_FONTS=\"${FONTS}\"")
target_link_libraries(engine PUBLIC Threads::Threads Boost::headers OpenSSL::Crypto SQLite::SQLite3
                      PkgConfig::SCREEN PkgConfig::PICTURES PkgConfig::TEXT ${SOUND_LINK_LIBRARIES})
