/*
 * Opens drawings with librsvg and narrows the areas of their filters. withCloseFilters measures
 * each filtered part, adds how far its filter spreads, cuts the result to the filter's own area
 * and gives the part a copy of the filter with that smaller area. Parts that fail one of its
 * checks keep the shared filter. Measuring and rewriting run the same query over the same text, so
 * an index stands for the same part in both.
 */
#include "svg.h"

#include <pugixml.hpp>

#include <algorithm>
#include <array>
#include <cmath>
#include <sstream>
#include <stdexcept>
#include <string_view>
#include <utility>
#include <vector>

namespace fs = std::filesystem;

Held<RsvgHandle> openSvg(const fs::path& file, const std::string& svg) {
    GError* error = nullptr;
    const Held<GFile> place(g_file_new_for_path(file.c_str()), g_object_unref); // beside it lie the drawings that it shows
    // The stream does not copy the text, so svg has to live until the synchronous read below is
    // done.
    const Held<GInputStream> stream(g_memory_input_stream_new_from_data(svg.data(), static_cast<gssize>(svg.size()), nullptr),
                                    g_object_unref);
    Held<RsvgHandle> handle(rsvg_handle_new_from_stream_sync(stream.get(), place.get(), RSVG_HANDLE_FLAGS_NONE, nullptr, &error),
                            g_object_unref);
    if (!handle) throw std::runtime_error(file.string() + ": " + error->message);
    return handle;
}

namespace {

constexpr const char* FILTERED = "//*[@filter]";

struct Edges {
    double left, top, right, bottom;
    bool operator==(const Edges&) const = default;
};

std::string textOf(const pugi::xml_document& document) {
    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    return text.str();
}

// Where the filtered parts are painted, as they themselves count. Only sizes can be asked for: so each is measured together with
// a speck far away on one side, then on the other.
std::vector<Edges> filteredParts(const fs::path& file, const std::string& svg) {
    // Must match the coordinates of the specks below, and the parts must lie between them.
    constexpr double FAR = 9999;
    const auto sizes = [&](const char* speck) {
        pugi::xml_document document;
        document.load_string(svg.c_str());
        const pugi::xpath_node_set found = document.select_nodes(FILTERED);
        const auto name = [](std::size_t i) { return "measured-" + std::to_string(i); };
        for (std::size_t i = 0; i < found.size(); ++i) {
            // The group takes the part's place in the tree, so the part still inherits what its
            // ancestors set.
            pugi::xml_node part = found[i].node(), group = part.parent().insert_child_before("g", part);
            group.append_attribute("id") = name(i).c_str();
            pugi::xml_node path = group.append_child("path");
            path.append_attribute("d") = speck;
            path.append_attribute("stroke") = "none";
            // Without its own transform the part is measured in the coordinates it is drawn in,
            // which are also those of a userSpaceOnUse area.
            part.remove_attribute("transform");
            group.append_move(part);
        }
        const Held<RsvgHandle> handle = openSvg(file, textOf(document));
        std::vector<RsvgRectangle> all(found.size());
        for (std::size_t i = 0; i < all.size(); ++i)
            rsvg_handle_get_geometry_for_element(handle.get(), ('#' + name(i)).c_str(), &all[i], nullptr, nullptr);
        return all;
    };
    // A part from x 10 to 50 measures 50 + 9999 = 10049 with the first speck and 9999 - 10 = 9989
    // with the second. That gives back left = 9999 - 9989 = 10 and right = 10049 - 9999 = 50.
    const auto before = sizes("M-9999,-9999h1v1z"), behind = sizes("M9999,9999h-1v-1z");
    std::vector<Edges> parts;
    for (std::size_t i = 0; i < before.size(); ++i)
        parts.push_back({FAR - behind[i].width, FAR - behind[i].height, before[i].width - FAR, before[i].height - FAR});
    return parts;
}

pugi::xml_node linked(pugi::xml_node from, const char* attribute) { // by "#b1" or "url(#b1)"
    const std::string link = from.attribute(attribute).value();
    const std::size_t begin = link.find('#') + 1;
    // Without a '#', find gives npos, and npos + 1 is 0.
    if (begin == 0) return {};
    // In "url(#b1)" begin is 5 and the bracket is at 7, which leaves two letters. In "#b1" there
    // is no bracket, and the huge length makes substr run to the end.
    const std::string id = link.substr(begin, link.find(')') - begin);
    return from.root().find_node([&](pugi::xml_node node) { return id == node.attribute("id").value(); });
}

// Looks below the node and along its link, but not at the node's own filter.
bool hasFilterWithin(pugi::xml_node node) { // or in what it shows
    const auto isFiltered = [](pugi::xml_node inner) { return inner.attribute("filter") || hasFilterWithin(inner); };
    const pugi::xml_node shown = linked(node, node.attribute("href") ? "href" : "xlink:href");
    return std::ranges::any_of(node.children(), isFiltered) || (shown && isFiltered(shown));
}

bool hasAreaInPixels(pugi::xml_node filter) {
    // With other units the sides are shares of the part's box and can't be compared with the
    // measured edges.
    if (filter.attribute("filterUnits").value() != std::string_view("userSpaceOnUse")) return false;
    return std::ranges::all_of(std::array{"x", "y", "width", "height"}, [&](const char* side) {
        const std::string_view length = filter.attribute(side).value();
        return !length.empty() && !length.ends_with('%');
    });
}

// Asks the ancestors too. Moving and scaling keep upright edges upright, so they don't count.
bool isTurned(pugi::xml_node part) {
    const std::string_view transform = part.attribute("transform").value();
    const auto has = [&](const char* kind) { return transform.find(kind) != std::string_view::npos; };
    return has("rotate") || has("skew") || has("matrix") || (part.parent() && isTurned(part.parent()));
}

// How far it spreads what it gets, and one more, as an edge may lie between two pixels.
double reachOf(pugi::xml_node filter) {
    double reach = 1;
    for (const pugi::xml_node step : filter.children())
        for (const auto& [name, share] : {std::pair("stdDeviation", 3), {"radius", 1}, {"dx", 1}, {"dy", 1}, {"scale", 1}}) {
            // An attribute may hold two numbers, and both count: a stdDeviation of "4 2" and a dx
            // of 6 give 1 + 12 + 6 + 6 = 25. Steps are added up, since one may work on what
            // another has spread.
            std::istringstream numbers(step.attribute(name).value());
            for (double number; numbers >> number;) reach += share * std::abs(number);
        }
    return reach;
}

}

std::string withCloseFilters(const fs::path& file, const std::string& svg) {
    pugi::xml_document document;
    if (!document.load_string(svg.c_str()) || svg.find("filter:") != std::string::npos) return svg; // in styles: left as it is
    const pugi::xpath_node_set found = document.select_nodes(FILTERED);
    if (found.empty()) return svg;
    const std::vector<Edges> parts = filteredParts(file, svg);
    for (std::size_t i = 0; i < parts.size(); ++i) {
        pugi::xml_node part = found[i].node();
        const pugi::xml_node shared = linked(part, "filter");
        // A link that leads nowhere gives an empty node, which fails the first check.
        if (!hasAreaInPixels(shared) || hasFilterWithin(part)) continue;
        const double reach = reachOf(shared);
        const auto number = [&](const char* name) { return shared.attribute(name).as_double(); };
        const Edges all{parts[i].left - reach, parts[i].top - reach, parts[i].right + reach, parts[i].bottom + reach};
        // A part from x 100 to 200 with a reach of 25, in an area from 0 to 1000, gets 75 to 225.
        const Edges close{std::max(all.left, number("x")), std::max(all.top, number("y")),
                          std::min(all.right, number("x") + number("width")),
                          std::min(all.bottom, number("y") + number("height"))};
        // Also true for a part that paints nothing: only the specks are measured then, which puts
        // its left edge at 9998 and its right one at -9998.
        if (close.left >= close.right || close.top >= close.bottom) continue;
        // Equal edges mean that the shared area cuts nothing off, so a turned part may go on. The
        // exact comparison works because max and min hand back one of their arguments unchanged.
        if (close != all && isTurned(part)) continue; // how much of it is seen depends on the corners of the area
        // A copy, as other parts may still point to the shared filter. The attributes set below
        // exist in it: it was found by its id, and hasAreaInPixels asked for all four sides.
        pugi::xml_node own = document.document_element().append_copy(shared);
        const std::string id = "close-" + std::to_string(i);
        own.attribute("id") = id.c_str();
        for (const auto& [name, value] : {std::pair("x", close.left),
                                          {"y", close.top},
                                          {"width", close.right - close.left},
                                          {"height", close.bottom - close.top}})
            own.attribute(name) = value;
        part.attribute("filter") = ("url(#" + id + ")").c_str();
    }
    return textOf(document);
}
