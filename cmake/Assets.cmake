# Generates the atlas and the sounds, once for all build types. Programs that link the engine depend on them.
set(KNOTWELL_GENERATED ${CMAKE_SOURCE_DIR}/build/assets)
file(MAKE_DIRECTORY ${KNOTWELL_GENERATED})
set_source_files_properties(${CMAKE_SOURCE_DIR}/src/engine/base/Folders.cpp PROPERTIES
  COMPILE_DEFINITIONS "KNOTWELL_ASSETS=\"${CMAKE_SOURCE_DIR}/assets\";KNOTWELL_GENERATED=\"${KNOTWELL_GENERATED}\"")

# generate_asset(result COMMAND ... DEPENDS ...): `result` is written below the generated folder.
function(generate_asset result)
  add_custom_command(OUTPUT ${KNOTWELL_GENERATED}/${result} ${ARGN} VERBATIM)
  set_property(GLOBAL APPEND PROPERTY KNOTWELL_RESULTS ${KNOTWELL_GENERATED}/${result})
  set_property(TARGET engine APPEND PROPERTY INTERFACE_LINK_DEPENDS ${KNOTWELL_GENERATED}/${result})
endfunction()

file(GLOB_RECURSE art CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/art/*.svg)
generate_asset(atlas.json
  COMMAND atlas --art ${CMAKE_SOURCE_DIR}/assets/art --out ${KNOTWELL_GENERATED}
  DEPENDS atlas ${art}
  COMMENT "Drawing the art")
generate_asset(icon.png
  COMMAND atlas --art ${CMAKE_SOURCE_DIR}/assets/art --single title/icon --out ${KNOTWELL_GENERATED}/icon.png
  DEPENDS atlas ${CMAKE_SOURCE_DIR}/assets/art/title/icon.svg
  COMMENT "Drawing the icon")

file(GLOB recipes CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/sound/*.json)
generate_asset(sound/done
  COMMAND sound --recipes ${CMAKE_SOURCE_DIR}/assets/sound --out ${KNOTWELL_GENERATED}/sound
  COMMAND ${CMAKE_COMMAND} -E touch ${KNOTWELL_GENERATED}/sound/done
  DEPENDS sound ${recipes}
  COMMENT "Rendering the sounds")

get_property(results GLOBAL PROPERTY KNOTWELL_RESULTS)
add_custom_target(assets ALL DEPENDS ${results})
