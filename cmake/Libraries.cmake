# The libraries, lowest first. They are object libraries, because an archive would drop the files that do nothing
# but register a class.
set(KNOTWELL_LIBRARIES engine server sdk game)

pkg_check_modules(SCREEN REQUIRED IMPORTED_TARGET sdl2 glesv2)
pkg_check_modules(PICTURES REQUIRED IMPORTED_TARGET libpng libjpeg)
pkg_check_modules(SOUND REQUIRED openal vorbisfile)
pkg_check_modules(TEXT REQUIRED IMPORTED_TARGET harfbuzz fribidi glib-2.0)
pkg_check_modules(NOTIFICATIONS REQUIRED gio-2.0)
find_package(SQLite3 REQUIRED)
find_package(CURL REQUIRED)

# The system's font folder; the paths in assets/text/fonts.json are relative to it.
find_path(FONTS fonts/opentype/dosis/Dosis-ExtraBold.otf PATHS ${CMAKE_SYSTEM_PREFIX_PATH} PATH_SUFFIXES share
  NO_DEFAULT_PATH REQUIRED)
set_source_files_properties(${CMAKE_SOURCE_DIR}/src/engine/text/FontFile.cpp PROPERTIES
  COMPILE_DEFINITIONS "KNOTWELL_FONTS=\"${FONTS}\"")

file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/engine/*.cpp)
add_library(engine OBJECT ${sources})
target_include_directories(engine PUBLIC ${CMAKE_SOURCE_DIR}/src)
target_compile_options(engine PRIVATE ${KNOTWELL_ENGINE_OPTIMIZATION})
target_precompile_headers(engine PRIVATE <engine/precompiled.h>)
target_link_libraries(engine PUBLIC Threads::Threads Boost::headers OpenSSL::SSL CURL::libcurl SQLite::SQLite3
                      PkgConfig::SCREEN PkgConfig::PICTURES PkgConfig::TEXT ${SOUND_LINK_LIBRARIES}
                      ${NOTIFICATIONS_LINK_LIBRARIES})

foreach(library server sdk)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${library}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main.cpp$")
  add_library(${library} OBJECT ${sources})
  target_compile_options(${library} PRIVATE ${KNOTWELL_ENGINE_OPTIMIZATION})
  target_precompile_headers(${library} REUSE_FROM engine)
  target_link_libraries(${library} PUBLIC engine)
endforeach()

# Every other folder of src/ belongs to the game.
file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/src/*.cpp)
list(FILTER sources EXCLUDE REGEX "^(engine/|server/|sdk/|main.cpp)")
list(TRANSFORM sources PREPEND ${CMAKE_SOURCE_DIR}/src/)
add_library(game OBJECT ${sources})
target_compile_options(game PRIVATE ${KNOTWELL_GAME_OPTIMIZATION})
target_precompile_headers(game PRIVATE <foundation/precompiled.h>)
target_link_libraries(game PUBLIC engine server sdk)
