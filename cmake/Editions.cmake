# quellform_edition(<name> <edition>)
# makes the library that hosts load, for both plug-in formats, and the VST 3 bundle with a copy of it: build/<preset>/
# plugins is what a musician gets, and what is installed. Only the exports are compiled for each edition.
function(quellform_edition name edition)
  set(folder ${PROJECT_BINARY_DIR}/plugins)
  set(map ${PROJECT_SOURCE_DIR}/src/host/exports.map)
  add_library(${name} MODULE ${PROJECT_SOURCE_DIR}/src/host/Exports.cpp)
  target_compile_definitions(${name} PRIVATE QUELLFORM_EDITION=${edition})
  target_link_libraries(${name} PRIVATE host resources)
  # Hosts may load both editions into one name space. Each one still calls the exports of its own.
  # Nor do they need the libraries by which the rooms read sound files.
  target_link_options(${name} PRIVATE -Xlinker --version-script=${map} -Wl,-Bsymbolic -Wl,--as-needed)
  set_target_properties(${name} PROPERTIES PREFIX "" LINK_DEPENDS ${map} LIBRARY_OUTPUT_DIRECTORY ${folder})

  set(bundle ${folder}/${name}.vst3/Contents/${CMAKE_SYSTEM_PROCESSOR}-linux)
  add_custom_command(TARGET ${name} POST_BUILD
    COMMAND ${CMAKE_COMMAND} -E make_directory ${bundle}
    COMMAND ${CMAKE_COMMAND} -E copy $<TARGET_FILE:${name}> ${bundle} VERBATIM)
  add_dependencies(plugins ${name})

  install(FILES $<TARGET_FILE:${name}> DESTINATION lib/vst)
  install(DIRECTORY ${folder}/${name}.vst3 DESTINATION lib/vst3)
endfunction()
add_custom_target(plugins)

# What is installed for everybody lies in folders that everybody may open, whatever the umask of the administrator.
install(CODE [[
  execute_process(COMMAND sh -c "umask 022; mkdir -p \"$0/lib/vst\" \"$0/lib/vst3\" \"$0/share/doc/quellform\""
    "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}")
]])
install(FILES ${PROJECT_SOURCE_DIR}/NOTICE DESTINATION share/doc/quellform)
