# Batched ("unity") compilation: the files of a folder are compiled several at a time, so the headers and templates that
# they share are processed once per batch. In return, file-private names must be unique within their folder.

option(KNOTWELL_BATCHES "Compile the files of a folder in batches. Turn it off for clangd and to find missing includes" ON)
set(KNOTWELL_BATCH_SIZE 8 CACHE STRING "Most source files in one batch; larger builds faster, smaller rebuilds faster")
set(KNOTWELL_TEST_BATCH_SIZE 4 CACHE STRING "Most test files in one batch")

# These instantiate so many templates that an edit in a neighbouring file should not have to wait for them.
set(KNOTWELL_COMPILED_ALONE
  board/items/MetaKinds.cpp
  engine/data/JsonText.cpp
  engine/net/HttpTransfers.cpp
  engine/net/NetListener.cpp
  engine/net/NetStream.cpp
  engine/net/SocketDial.cpp
  engine/net/SocketLink.cpp)

# Replaces the sources of `target` by batches of at most `size` files. `root` is the include folder that the sources are
# named from: CMake's own unity files hold absolute paths, which would keep two checkouts from sharing a ccache.
function(compile_in_batches target root size)
  if(NOT KNOTWELL_BATCHES)
    return()
  endif()
  get_target_property(sources ${target} SOURCES)
  foreach(source ${sources})
    cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${CMAKE_SOURCE_DIR}/${root} OUTPUT_VARIABLE name)
    get_source_file_property(own_definitions ${source} COMPILE_DEFINITIONS)
    if(own_definitions OR name IN_LIST KNOTWELL_COMPILED_ALONE)
      continue()
    endif()
    cmake_path(GET name PARENT_PATH folder)
    string(REPLACE / - folder ${folder})
    list(LENGTH in_${folder} count)
    list(APPEND in_${folder} ${name})
    math(EXPR number "${count} / ${size}")
    list(APPEND batches ${folder}-${number})
    string(APPEND text_${folder}-${number} "#include \"${name}\"\n")
    set_source_files_properties(${source} PROPERTIES HEADER_FILE_ONLY ON)
  endforeach()
  list(REMOVE_DUPLICATES batches)
  foreach(batch ${batches})
    file(CONFIGURE OUTPUT batches/${batch}.cpp CONTENT "${text_${batch}}")
    target_sources(${target} PRIVATE ${CMAKE_CURRENT_BINARY_DIR}/batches/${batch}.cpp)
  endforeach()
endfunction()
