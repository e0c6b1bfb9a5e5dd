# quellform_embed(<name> <file>)
# makes the target <name>, which carries the file inside whatever links it, as the constants <name> and <name>_end:
# extern "C" const std::byte <name>[], <name>_end[];
function(quellform_embed name file)
  add_library(${name} STATIC ${PROJECT_SOURCE_DIR}/cmake/embed.c ${file})
  target_compile_definitions(${name} PRIVATE NAME="${name}" FILE="${file}")
  target_compile_options(${name} PRIVATE -fno-lto)  # link-time optimization doesn't see names in assembler text
  set_property(SOURCE ${PROJECT_SOURCE_DIR}/cmake/embed.c APPEND PROPERTY OBJECT_DEPENDS ${file})
endfunction()
