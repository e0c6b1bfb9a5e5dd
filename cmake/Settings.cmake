# Compiler settings and outside libraries, the same for every room.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_CXX_VISIBILITY_PRESET hidden)
set(CMAKE_C_VISIBILITY_PRESET hidden)
set(CMAKE_VISIBILITY_INLINES_HIDDEN ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Release)
endif()

option(QUELLFORM_TESTS "Build the tests" ON)
option(QUELLFORM_BENCHMARKS "Build the benchmark programs" OFF)
option(QUELLFORM_PRECOMPILE "Compile the C++ library's headers once: quick, but hides a missing #include" OFF)
set(MAKER_WEB "" CACHE STRING "The maker's server, as http://host[:port]: updates, preset exchange, notes")
set(MAKER_MAIL "" CACHE STRING "The maker's address for support")
set(MAKER_KEY 0 CACHE STRING "Number that the maker's server adds to the year in the check code of notes")
set(QUELLFORM_SANITIZE "" CACHE STRING "Sanitizers to build with, as given to -fsanitize=")

# Copies of the project in other folders share what was compiled once. The cache can't shorten a path with one of these
# characters: the other copies would then watch the headers of this one, and keep old objects when theirs change.
find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER AND NOT PROJECT_SOURCE_DIR MATCHES "[ #$]")
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1
    CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
  add_compile_options(-fpch-preprocess -fdebug-prefix-map=${PROJECT_SOURCE_DIR}=.)
endif()

# Each compiler takes up to 700 MB, most of them less. About as many run at once as the free memory holds.
cmake_host_system_information(RESULT FREE_MEMORY QUERY AVAILABLE_PHYSICAL_MEMORY)  # MB
math(EXPR COMPILERS "${FREE_MEMORY} / 700 + 1")
set_property(GLOBAL APPEND PROPERTY JOB_POOLS compilers=${COMPILERS})
set(CMAKE_JOB_POOL_COMPILE compilers)

add_compile_options(-Wall -Wextra -Wno-missing-field-initializers)
if(QUELLFORM_SANITIZE)
  add_compile_options(-fsanitize=${QUELLFORM_SANITIZE} -fno-omit-frame-pointer)
  add_link_options(-fsanitize=${QUELLFORM_SANITIZE})
  if(QUELLFORM_SANITIZE MATCHES undefined)
    add_compile_options(-fno-sanitize-recover=undefined)
  endif()
endif()

list(APPEND CMAKE_PREFIX_PATH /usr)  # before /usr/local, whose archives are often compiled for programs only
find_package(Threads REQUIRED)
find_package(ZLIB REQUIRED)
find_package(PNG REQUIRED)
find_package(Freetype REQUIRED)
find_package(PkgConfig REQUIRED)
pkg_check_modules(FLAC REQUIRED IMPORTED_TARGET flac)
pkg_check_modules(MPG123 REQUIRED IMPORTED_TARGET libmpg123)
pkg_check_modules(XCB REQUIRED IMPORTED_TARGET xcb xcb-render xcb-randr xcb-xfixes)
pkg_check_modules(XKB REQUIRED IMPORTED_TARGET xkbcommon)

# Hosts load the same library for themselves, and its planner is not thread-safe:
# ours is a static copy whose symbols nobody else sees.
find_path(FFTW_HEADER fftw3.h REQUIRED)
find_library(FFTW_ARCHIVE libfftw3f.a)
add_library(fftw_single STATIC IMPORTED)
if(NOT FFTW_ARCHIVE)  # Arch's package has only the shared library
  include(ExternalProject)
  set(FFTW_ARCHIVE ${PROJECT_BINARY_DIR}/fftw/.libs/libfftw3f.a)
  ExternalProject_Add(fftw
    SOURCE_DIR ${PROJECT_BINARY_DIR}/fftw
    URL https://www.fftw.org/fftw-3.3.10.tar.gz
    URL_HASH SHA256=56c932549852cddcfafdab3820b0200c7742675be92179e59e6215b340e26467
    BUILD_IN_SOURCE ON
    CONFIGURE_COMMAND ./configure --enable-float --enable-sse2 --enable-avx --disable-fortran --with-pic
    BUILD_COMMAND make -j8
    BUILD_BYPRODUCTS ${FFTW_ARCHIVE}
    INSTALL_COMMAND ""
    LOG_CONFIGURE ON LOG_BUILD ON LOG_OUTPUT_ON_FAILURE ON)
  add_dependencies(fftw_single fftw)
endif()
set_target_properties(fftw_single PROPERTIES IMPORTED_LOCATION ${FFTW_ARCHIVE})
target_link_libraries(fftw_single INTERFACE m)
