add_custom_target(rooms)  # the libraries of all rooms, without tools and tests

# What loops over samples or pixels need to become vector code, without changing a result.
set(QUELLFORM_AUDIO_OPTIONS -ffp-contract=off -fno-math-errno -fno-trapping-math)

# The rooms share a precompiled header; those with sample loops have one of their own, made with their options, and so
# have those that are made of controls.
function(quellform_precompile name group)
  get_property(first GLOBAL PROPERTY QUELLFORM_PRECOMPILED_${group})
  if(first)
    target_precompile_headers(${name} REUSE_FROM ${first})
  else()
    target_precompile_headers(${name} PRIVATE <algorithm> <atomic> <cmath> <functional> <map> <memory> <mutex> <span>
      <string> <thread> <vector> ${ARGN})
    set_property(GLOBAL PROPERTY QUELLFORM_PRECOMPILED_${group} ${name})
  endif()
endfunction()

# quellform_room(<name> [FOLDERS <folder of src>...] [LINK <target>...] [AUDIO])
# makes one library of the sources in these folders (default: the folder of its name).
# AUDIO is for rooms with loops over samples or pixels, CONTROLS for those where nearly every file uses YControl.
function(quellform_room name)
  cmake_parse_arguments(ROOM "AUDIO;CONTROLS" "" "FOLDERS;LINK" ${ARGN})
  if(NOT ROOM_FOLDERS)
    set(ROOM_FOLDERS ${name})
  endif()
  set(patterns)
  foreach(folder ${ROOM_FOLDERS})
    list(APPEND patterns ${PROJECT_SOURCE_DIR}/src/${folder}/*.cpp ${PROJECT_SOURCE_DIR}/src/${folder}/*.h)
  endforeach()
  file(GLOB sources CONFIGURE_DEPENDS ${patterns})
  list(FILTER sources EXCLUDE REGEX "/Exports\\.cpp$")  # belongs to the editions
  set(compiled ${sources})
  list(FILTER compiled INCLUDE REGEX "\\.cpp$")
  if(NOT compiled)
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${PROJECT_SOURCE_DIR}/src)
    target_link_libraries(${name} INTERFACE ${ROOM_LINK})
    return()
  endif()
  add_library(${name} STATIC ${sources})
  add_dependencies(rooms ${name})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${ROOM_LINK})
  if(QUELLFORM_PRECOMPILE)
    if(ROOM_CONTROLS)
      quellform_precompile(${name} controls <controls/YControl.h>)  # a full path would differ from copy to copy
    else()
      quellform_precompile(${name} "${ROOM_AUDIO}")
    endif()
  endif()
  if(ROOM_AUDIO)
    target_compile_options(${name} PRIVATE $<$<CONFIG:Release,RelWithDebInfo,None>:-O3> ${QUELLFORM_AUDIO_OPTIONS})
  endif()
endfunction()
