// Nine by nine gems in five colours.
#pragma once

constexpr auto FULL_BOARD = R"(
    r y b m g r y b m
    y r r b y g g m b
    b m y r g b y r r
    g g m y b r m g y
    r b b m r y g y b
    m y g r y m b b r
    b r y g g b r m m
    y m r b m y r g b
    g b m y r g b y y
)";
