file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/sdk/*.cpp)
add_library(sdk OBJECT ${sources})
target_link_libraries(sdk PUBLIC engine)
target_precompile_headers(sdk REUSE_FROM engine)
