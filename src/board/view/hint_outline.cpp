/*
 * Turns the hinted cells into one closed, rounded path in the world and sends three lights along
 * it. effectInstances is both the list to destroy and the sign that a hint is up, so hideHint has
 * to come before showHint can show another.
 */
#include "board/view/hint_outline.h"

#include "board/model/cell.h"
#include "board/view/outline_path.h"
#include "engine/drawing.h"
#include "engine/templates.h"
#include "engine/tween.h"

void HintOutlineComponent::showHint(std::span<const Ref<Cell>> cells) {
    constexpr float SPEED = 2, SMOOTH = 0.2f, TIME_TO_SHINE = .5f;
    constexpr int EFFECT_NUMBER = 3;
    if (!effectInstances.empty() || cells.size() < 2 || !cells.front()->view) return;

    std::vector<GridPosition> positions;
    for (const auto& cell : cells) positions.push_back(cell->positionInModel);
    const Cell& first = *cells.front();
    const Vec3 corner = getViewPosition(first);
    const float pitch = getViewSize(first);
    // Rows count downwards but the world's y upwards, hence the swapped difference. With the first
    // cell at (2, 3) and a pitch of 1, the point (1.5, 2.5) lies at (-0.5, 0.5) from that cell's
    // centre.
    const auto inWorld = [&](Vec2 point) {
        return corner + Vec3(point.x - static_cast<float>(first.positionInModel.x),
                             static_cast<float>(first.positionInModel.y) - point.y) *
                            pitch;
    };
    Path path;
    for (const Vec2 point : smoothOutlinePath(buildOutlinePath(positions), SMOOTH)) path.points.push_back(inWorld(point));
    // The outline comes without its start repeated, so this closes the gap.
    path.points.push_back(path.points.front());

    for (int i = 0; i < EFFECT_NUMBER; ++i) {
        Object* light = instantiate("Prefabs/Effects/hint_trail", path.points.front());
        if (!light) return;
        effectInstances.push_back(light);
        Fade& seen = light->add<Fade>();
        seen.alpha = 0;
        fadeTo(seen, 1, TIME_TO_SHINE);
        Tween lap = moveAlong(*light, path, 0).speed(SPEED).ease(Easing::LINEAR);
        // This spreads the lights evenly: 6 units of path take 3 s at this speed, so they begin at
        // 0, 1 and 2 s.
        const float begin = lap.duration() * static_cast<float>(i) / EFFECT_NUMBER;
        lap.loops(0).jumpTo(begin);
    }
}

void HintOutlineComponent::hideHint() {
    for (const auto& light : effectInstances)
        if (light) light->destroy();
    effectInstances.clear();
}
