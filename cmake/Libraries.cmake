# The libraries that the project uses; all of them come from Debian (see tools/install).
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)

foreach(entry IN ITEMS
    SDL2:sdl2 Epoxy:epoxy Egl:egl Librsvg:librsvg-2.0 Bullet:bullet FreeType:freetype2
    HarfBuzz:harfbuzz FriBidi:fribidi OpenAL:openal ENet:libenet Curl:libcurl Libzip:libzip OpenSSL:openssl Zlib:zlib)
  string(REPLACE ":" ";" pair ${entry})
  list(GET pair 0 name)
  list(GET pair 1 package)
  pkg_check_modules(${name} REQUIRED IMPORTED_TARGET GLOBAL ${package})
  # Some packages ask for -pthread, which the precompiled header doesn't have and nobody needs to compile.
  set_property(TARGET PkgConfig::${name} PROPERTY INTERFACE_COMPILE_OPTIONS "")
  add_library(${name} ALIAS PkgConfig::${name})
endforeach()

# Recast and Detour bring no package file.
add_library(Recast INTERFACE)
target_include_directories(Recast SYSTEM INTERFACE /usr/include/recastnavigation)
target_link_libraries(Recast INTERFACE -lRecast -lDetour)
