/*
 * Finds the picture of a piece or a statue by a path joined from its numbers, so the texture files
 * must be named to match.
 */
#include "board/model/pictures.h"

#include "board/model/modifier.h"
#include "engine/resources.h"
#include "engine/text.h"

const Picture* pictureOfPiece(int type, int number) {
    return resources::picture(concat("View/Textures/GameField/Entities/entity_", type, number));
}

const Picture* pictureOfStatue(const Modifier& statue) {
    return resources::picture(
        concat("View/Textures/GameField/Cells/Modifiers/mod_", statue.type, statue.hp, '_', statue.size.x, statue.size.y));
}
