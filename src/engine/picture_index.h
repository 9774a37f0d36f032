// The file "pictures" of the resources: what the build tells the game about its pictures and pages.
#pragma once

#include "pages.h"

#include <string>
#include <vector>

struct PictureIndex {
    struct Page {
        int width = 0, height = 0;
        std::string name;                    // of the pictures seen together, in art/pictures.txt; several pages may have it
        bool hasFull = true, hasHalf = true; // which sizes of them
        template <class J> void json(J& j) { j.list(width, height, name, hasFull, hasHalf); }
    };
    struct Part : PagePart {
        template <class J> void json(J& j) { j.list(page, x, y, width, height); }
    };
    struct Entry {
        std::vector<std::string> names; // paths; a picture of a sheet as "path of the sheet:name"
        Vec2 size, pivot{.5f, .5f}, trim;
        float unit = 100, left = 0, right = 0, top = 0, bottom = 0;
        Part full, half;
        std::vector<float> outline; // x, y, x, y ... as in BakedPicture
        template <class J> void json(J& j) {
            j("names", names), j("width", size.x), j("height", size.y), j("unit", unit);
            j("pivotX", pivot.x), j("pivotY", pivot.y), j("trimX", trim.x), j("trimY", trim.y);
            j("left", left), j("right", right), j("top", top), j("bottom", bottom);
            j("full", full), j("half", half), j("outline", outline);
        }
    };
    std::vector<Page> pages;
    std::vector<Entry> pictures; // a sheet's in its order
    template <class J> void json(J& j) { j("pages", pages), j("pictures", pictures); }
};
