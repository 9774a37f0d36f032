// Drawings, as librsvg reads them.
#pragma once

#include <librsvg/rsvg.h>

#include <filesystem>
#include <memory>
#include <string>

template <class T> using Held = std::unique_ptr<T, decltype(&g_object_unref)>;

Held<RsvgHandle> openSvg(const std::filesystem::path& file, const std::string& svg); // throws what is wrong with it

// A filter takes time for the whole of its area, and one that many parts share is as large as the drawing. So each part gets one
// of its own that is no larger than it needs: a room is drawn twice as fast, most things in it ten times.
std::string withCloseFilters(const std::filesystem::path& file, const std::string& svg);
