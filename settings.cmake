# What a build is given. One for players has a folder of its own, as each keeps the values that it was given:
#     cmake --preset release -B build/live -DBUILD_ENV=LIVE -DFILE_KEY=... -DFILE_VECTOR=... -DSIGN_SALT=...
#     cmake --build build/live --target lantern-lane
#     cmake --install build/live --strip --prefix FOLDER

# What a folder wasn't given with -D follows this file.
function(setting name value)
  if(NOT DEFINED CACHE{${name}})
    set(${name} "${value}" PARENT_SCOPE)
  endif()
endfunction()

setting(PRODUCT_NAME "Lantern Lane") # the game's name, as players see it
setting(BUILD_ENV "LOCAL") # LIVE, STAGE, DEV, or LOCAL for a developer's own build: chooses the servers
if(NOT BUILD_ENV MATCHES "^(LIVE|STAGE|DEV|LOCAL)$")
  message(FATAL_ERROR "BUILD_ENV is LIVE, STAGE, DEV or LOCAL, not ${BUILD_ENV}.")
endif()
setting(BUILD_NUMBER "1")

setting(MARKET_URL "https://lantern-lane.example/store") # the game's page in the store; empty: there is none
setting(COMMUNITY_URL "https://lantern-lane.example/players")
setting(SUPPORT_ADDRESS "support@lantern-lane.example")

# Game servers; a command's name is put behind them. The one of a developer's own build answers for the two services below too.
setting(DEV_API "http://127.0.0.1:8080")
setting(STAGE_API "https://stage.lantern-lane.example")
setting(LIVE_API "https://play.lantern-lane.example")
setting(STAGE_TRACKING "https://stage-tracking.lantern-lane.example/uploadEvents")
setting(LIVE_TRACKING "https://tracking.lantern-lane.example/uploadEvents")
setting(GEO_SERVICE "https://geo.lantern-lane.example/json") # tells where a player is
setting(HOST_TO_PING "1.1.1.1") # a public host's number that always answers: with it the internet is there

# Whoever releases the game sets these three, and keeps the first two for as long as players keep their files. The servers know
# the third. Those that stand here are public: they are for developers' own builds.
foreach(setting "FILE_KEY 32 only-for-developers-own-builds-0" "FILE_VECTOR 16 developers-build"
                "SIGN_SALT 24 developersBuildSigning00")
  separate_arguments(setting)
  list(GET setting 0 name)
  list(GET setting 1 expected)
  list(GET setting 2 public)
  setting(${name} "${public}")
  string(LENGTH "${${name}}" length)
  if(NOT length EQUAL expected)
    message(FATAL_ERROR "${name} must have ${expected} characters, but has ${length}.")
  elseif(BUILD_ENV STREQUAL "LIVE" AND ${name} STREQUAL public)
    message(FATAL_ERROR "A build for players needs a ${name} of its own, as everybody knows the developers': -D${name}=...")
  endif()
endforeach()
setting(CRASH_REPORT_PROJECT "00000000-0000-0000-0000-000000000000")

execute_process(COMMAND git rev-parse HEAD WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE GIT_COMMIT
                OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
configure_file(src/core/build_settings.h.in ${CMAKE_BINARY_DIR}/generated/core/build_settings.h @ONLY)
include_directories(${CMAKE_BINARY_DIR}/generated)
