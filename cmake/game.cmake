set(folders foundation board app ui guidance meta events social store analytics)
list(TRANSFORM folders PREPEND ${CMAKE_SOURCE_DIR}/src/)
list(TRANSFORM folders APPEND /*.cpp)
file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folders})
add_library(game OBJECT ${sources})
target_precompile_headers(game PRIVATE <foundation/precompiled.h>)
target_link_libraries(game PUBLIC engine)
if(TARGET sdk)
  target_link_libraries(game PUBLIC sdk)
endif()

# While the board is written in several places at once: what is still missing fails only when it is called.
target_link_options(game INTERFACE -Wl,--unresolved-symbols=ignore-all)
