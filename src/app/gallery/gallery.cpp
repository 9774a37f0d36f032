/*
 * Builds a framed board of sprites and keeps it in motion: two pieces change places, effects
 * burst, a star flies round and a popup opens and closes. Creation makes the pieces and notes
 * those that will be needed again in references; enabling then starts four coroutines that rely on
 * them, so the board has to stand first. Three of these go on without end, while the popup's is
 * over after one showing.
 */
#include "app/gallery/gallery.h"

#include "engine/templates.h"
#include "ui/popups/base_popup.h"

#include <algorithm>

namespace {
constexpr int COLUMNS = 6, ROWS = 6;
constexpr const char* GEMS[] = {"entity_11", "entity_12", "entity_13", "entity_14", "entity_15", "entity_16"};
constexpr const char* SPECIALS[] = {"entity_21", "entity_22", "entity_23", "entity_24", "entity_25"};
constexpr const char* LIST[] = {"Armchair", "Reading lamp", "Cushion", "Ball of wool", "Cactus", "Cup of tea", "Teapot"};
constexpr float SWAP_TIME = .245f;

const Picture* pieceNamed(const std::string& name) { return resources::picture("View/Textures/GameField/Entities/" + name); }
Sprite& sprite(Object& object, const Picture* picture, Layer layer, int order) {
    Sprite& sprite = object.add<Sprite>();
    sprite.picture = picture;
    sprite.layer = layer;
    sprite.order = order;
    return sprite;
}
// Centres the board on its object, with row 0 at the top: column 0, row 0 lies at (-2.5, 2.5) and
// column 5, row 5 at (2.5, -2.5).
Vec3 placeOf(int column, int row) { return {column - (COLUMNS - 1) / 2.f, (ROWS - 1) / 2.f - row}; }
}

void Gallery::describe(Description<Gallery>& d) { d.operations<&Gallery::openPopup>(); }

Object& Gallery::piece(const char* picture, int column, int row) {
    Object& piece = Object::create(picture, &object());
    piece.setLocalPosition(placeOf(column, row));
    sprite(piece, pieceNamed(picture), Layer::DEFAULT, 3);
    return piece;
}

void Gallery::created() {
    const auto cells = resources::sheet("View/Textures/GameField/Cells/CellSprites");
    for (int row = 0; row < ROWS; ++row)
        for (int column = 0; column < COLUMNS; ++column) {
            Object& cell = Object::create("Cell", &object());
            cell.setLocalPosition(placeOf(column, row));
            // Without both pictures the floor is left out, but the pieces are still made.
            if (cells.size() >= 2) {
                sprite(cell, cells[0], Layer::FLOOR, 0);
                // Where row and column add up to an odd number a second sprite covers the first,
                // which gives the chequered pattern.
                if ((row + column) % 2) sprite(cell, cells[1], Layer::FLOOR, 1);
            }
            // The last row begins with the five specials; its sixth cell gets a gem again.
            const bool isSpecial = row == ROWS - 1 && column < static_cast<int>(std::size(SPECIALS));
            // The index grows by 2 from column to column and by 3 or 4 from row to row, so among
            // the gems no two neighbours are alike. Column 1, row 1 gives 2 + 3 + 0 = 5, which is
            // entity_16, and column 2 beside it 7 % 6 = 1, entity_12.
            Object& made =
                piece(isSpecial ? SPECIALS[column] : GEMS[(column * 2 + row * 3 + row / 2) % std::size(GEMS)], column, row);
            // The swap needs two neighbours in one row. The beam will run from column 4 of the
            // last row, at (1.5, -2.5), to column 5 of row 2, at (2.5, 0.5).
            if (row == 1 && column == 1) left = &made;
            if (row == 1 && column == 2) right = &made;
            if (row == ROWS - 1 && column == 4) rainbow = &made;
            if (row == 2 && column == 5) target = &made;
        }
    // Only after the loop, since rainbow is set in the last row.
    instantiate("Prefabs/Gallery/Sparkles", rainbow.get());
    frameBoard();

    if (Object* rows = scene::find("Rows"))
        for (std::size_t i = 0; i < std::size(LIST); ++i)
            if (Object* row = instantiate("Prefabs/Gallery/Row", rows)) {
                row->find<Text>()->text = LIST[i];
                // The template has to bring a Text and at least one Sprite, the last of which
                // shows the picture. Six rows take the gems in order; the seventh is past their
                // end and gets entity_41.
                row->findAll<Sprite>().back()->picture = pieceNamed(i < std::size(GEMS) ? GEMS[i] : "entity_41");
            }

    star = &Object::create("Star", &object());
    star->setLocalScale({.5f, .5f, 1});
    sprite(*star, resources::picture("View/Textures/UI/star"), Layer::TOP, 20).size = {1, 1};
    Trail& trail = star->add<Trail>();
    trail.layer = Layer::TOP;
    // One less than the star's 20, so that the tail lies behind it.
    trail.order = 19;
    trail.additive = true;
    trail.colour = {1, .8f, .3f, .9f};
    trail.endColour = {1, .4f, .1f, 0};
    trail.startWidth = .34f;
}

void Gallery::frameBoard() { // a line along each side, and a corner at its end
    // HALF is 3 and OUT 3.05, so the line's inner edge touches the cells. All four sides use this
    // one HALF, so COLUMNS and ROWS must stay equal.
    constexpr float HALF = COLUMNS / 2.f, THICK = .1f, OUT = HALF + THICK / 2, CORNER = .3f;
    const auto sheet = resources::sheet("View/Textures/GameField/Cells/Borders/BorderSheet");
    const auto part = [&](std::string_view name, Object& side, Vec3 at, Vec2 size) {
        const auto found = std::ranges::find_if(sheet, [&](const Picture* picture) { return picture->name == name; });
        // A name that the sheet lacks costs only that part of the frame.
        if (found == sheet.end()) return;
        Object& part = Object::create(std::string(name), &side);
        part.setLocalPosition(at);
        sprite(part, *found, Layer::FLOOR, 2).size = size;
    };
    for (int i = 0; i < 4; ++i) {
        Object& side = Object::create("Rim", &object());
        // Each side is laid out as if it were the top one and is turned by its parent, so the
        // positions below hold for the top.
        side.setLocalAngles({0, 0, 90.f * static_cast<float>(i)});
        part("line", side, {0, OUT, 0}, {COLUMNS, THICK});
        // Its centre is at (-3.1, 2.95), so its height of 0.3 ends at 3.1, level with the line's
        // outer edge.
        part("outer", side, {-HALF - THICK, HALF + THICK - CORNER / 2, 0}, {.2f, CORNER});
    }
}

void Gallery::enabled() {
    start(swapping());
    start(bursting());
    start(flying());
    start(showingPopup());
    // The text is held by a Ref and asked for at each step, as it may be gone before the count
    // ends.
    if (const Object* counter = scene::find("Counting"))
        countTo(object(), 0, 2026, 4, [text = Ref<Text>(counter->get<Text>())](float value) {
            if (text) text->text = std::to_string(static_cast<int>(value));
        });
}

Routine Gallery::swapping() {
    for (;;) {
        co_await seconds(.5f);
        // Both places are read before either piece moves, for each is the other's goal.
        const Vec3 from = left->position(), to = right->position();
        // Not awaited, so it runs beside the move of the right piece, which takes equally long and
        // is the one waited for.
        moveTo(*left, to, SWAP_TIME).ease(Easing::OUT_BACK);
        scaleTo(*left, 1.12f, SWAP_TIME / 2);
        co_await moveTo(*right, from, SWAP_TIME).ease(Easing::OUT_BACK);
        co_await scaleTo(*left, 1, SWAP_TIME / 2);
        // The references follow the pieces: left is again the one on the left, and the next round
        // runs the same way.
        std::swap(left, right);
    }
}

Routine Gallery::bursting() {
    for (int turn = 0;; ++turn) {
        co_await seconds(.35f);
        // Even turns use column 4 and odd ones column 0, while the row goes 2, 1, 0; so a place
        // comes back after six turns.
        if (Object* burst = instantiate("Prefabs/Gallery/Burst", object().position() + placeOf(turn % 2 ? 0 : 4, 2 - turn % 3)))
            burst->destroy(1.5f);
        co_await seconds(.35f);
        if (Object* wave = instantiate("Prefabs/Gallery/Shockwave", object().position() + placeOf(3, ROWS - 1)))
            wave->destroy(1.5f);
        co_await seconds(.8f);
        // A round takes 0.35 + 0.35 + 0.8 + 1.5 = 3 seconds and the confetti stays for 4, so two
        // showers overlap for one second.
        if (Object* confetti = instantiate("Prefabs/Gallery/Confetti")) confetti->destroy(4);
        co_await seconds(1.5f);
    }
}

Routine Gallery::flying() {
    Line& beam = Object::create("Beam", &object()).add<Line>();
    beam.picture = resources::picture("View/Textures/Effects/beam");
    beam.layer = Layer::MIDDLE;
    beam.additive = true;
    beam.startWidth = .7f;
    beam.endWidth = .25f;
    beam.colour = {.9f, .7f, 1, 1};
    for (;;) {
        // Reading the ends once a round is enough, as the swap moves neither of these two pieces.
        beam.from = rainbow->position();
        beam.to = target->position();
        const Vec3 middle = object().position();
        Path around{{}, true};
        for (const Vec3 point :
             {Vec3{-2.4f, -2, 0}, Vec3{-2.6f, 1.4f, 0}, Vec3{0, 2.6f, 0}, Vec3{2.4f, 1, 0}, Vec3{.6f, -.6f, 0}})
            around.points.push_back(middle + point);
        star->setPosition(around.points.front());
        // Cleared after the jump to the start, which would otherwise leave a streak across the
        // board.
        star->get<Trail>()->clear();
        turnTo(*star, {0, 0, 170}, 1.8f);
        co_await moveAlong(*star, around, 1.8f).ease(Easing::IN_OUT_SINE);
        // Takes back the 170 degrees, so that each round turns from the same angle.
        star->setLocalAngles({});
    }
}

Routine Gallery::showingPopup() {
    co_await seconds(4);
    openPopup();
    co_await seconds(2);
    closePopup();
}

void Gallery::openPopup() {
    for (Object* child : scene::find("UI")->children())
        if (child->name() == "Popup") child->setActive(true);
}
void Gallery::closePopup() {
    // Closes by the popup's own handler instead of just switching it off here; if none is found,
    // nothing happens.
    if (Object* popup = scene::find("Popup")) popup->get<BasePopup>()->onCloseClicked();
}
