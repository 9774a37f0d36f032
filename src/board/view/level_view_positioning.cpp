/*
 * Works out scale and position for the board's root from the screen, the two side panels and the
 * cells in use. calculate also acts on the scene: it resets the main camera and has the panels lay
 * themselves out before it reads their widths. Widths are compared in screen pixels, while the
 * resulting position is in world units.
 */
#include "board/view/level_view_positioning.h"

#include "board/level_guests.h"
#include "board/model/level_model.h"
#include "engine/drawing.h"
#include "engine/layout.h"
#include "engine/services.h"

#include <algorithm>

namespace {

constexpr float CAMERA_SIZE = 5;           // half the visible height in units
constexpr float REFERENCE_RATIO = 4 / 3.f; // of a screen's width to its height
constexpr float WIDE_SCREEN_SHIFT = 0.5f;

struct PanelWidths { // in pixels of the screen
    float left = 0, right = 0;
};

PanelWidths placePanels() {
    const Object* ui = scene::find("UI");
    if (!ui) return {};
    ISidePanel *left = nullptr, *right = nullptr;
    for (ISidePanel* panel : ui->findAll<ISidePanel>()) (panel->isLeft() ? left : right) = panel;
    // Both panels are needed; with one alone the board is placed as if there were none.
    if (!left || !right) return {};
    // The panels are laid out before sizeInPixels is read below, so the widths belong to the
    // present screen.
    for (ISidePanel* panel : {left, right}) panel->setPanelAnchPositionAndView();
    return {left->sizeInPixels * Canvas::scale(), right->sizeInPixels * Canvas::scale()};
}

// On screens wider than the reference the board leans a little towards the wider panel.
float wideScreenCorrection(PanelWidths panels, Vec2 screen) {
    // At 16:9 this is (1.778 - 1.333) * 0.5 = 0.222. Panels of 200 and 300 pixels then give 1.5 *
    // 0.5 * 0.222, about 0.17 units towards the wider one.
    const float correction = (screen.x / screen.y - REFERENCE_RATIO) * WIDE_SCREEN_SHIFT;
    const auto [narrow, wide] = std::minmax(panels.left, panels.right);
    // Equal panels give no side to lean to, and a width of 0 would be divided by below.
    if (narrow == wide || narrow <= 0) return 0;
    return wide / narrow * WIDE_SCREEN_SHIFT * (panels.left > panels.right ? -correction : correction);
}

struct Middle { // in columns and rows, from the full grid's centre
    float x = 0, y = 0;
};

Middle middleOfCells(const LevelModel& model) {
    const auto& cells = model.getAllCells();
    if (cells.empty()) return {};
    GridPosition first = cells.front()->positionInModel, last = first;
    for (const Cell* cell : cells) {
        const auto [x, y] = cell->positionInModel;
        first = {std::min(first.x, x), std::min(first.y, y)};
        last = {std::max(last.x, x), std::max(last.y, y)};
    }
    // With 9 columns and cells in columns 2 to 8 this is (2 + 8 - 9 + 1) / 2 = 1, one column right
    // of the centre.
    return {static_cast<float>(first.x + last.x - model.levelSize.x + 1) / 2,
            static_cast<float>(first.y + last.y - model.levelSize.y + 1) / 2};
}

}

LevelViewPositioning LevelViewPositioning::calculate(const LevelModel& model, float cellSize) {
    // The fit is meant for this camera, so whatever an earlier resize did to it is undone first.
    if (Camera* camera = Camera::main()) {
        camera->size = CAMERA_SIZE;
        camera->object().setPosition({});
    }
    const Vec2 screen = engine().device.screen;
    const float pixelsInUnit = screen.y / (2 * CAMERA_SIZE);
    const PanelWidths panels = placePanels();

    LevelViewPositioning fit;
    // The full grid counts here, empty columns included, plus half a cell of margin at each side.
    // On a screen 1080 high, 9 columns of pitch 1 need 108 * 10 = 1080 pixels.
    const float needed = pixelsInUnit * cellSize * static_cast<float>(model.levelSize.x + 1);
    const float available = screen.x - panels.left - panels.right;
    // With 864 pixels available for those 1080 the scale is 0.8. Panels that leave no room at all
    // would give zero or less, so the largest scale is taken.
    fit.scale = needed < available || available <= 0 ? LARGEST_SCALE : available / needed;

    const Middle middle = middleOfCells(model);
    // Half the difference of the panels centres the board between them: 400 and 184 pixels at 108
    // a unit move it 1 unit to the right.
    fit.position.x =
        -middle.x * cellSize + (panels.left - panels.right) / pixelsInUnit / 2 + wideScreenCorrection(panels, screen);
    // The sign differs from x because rows count downwards: cells that lie low in the grid raise
    // the board.
    fit.position.y = middle.y * cellSize * fit.scale;
    return fit;
}
