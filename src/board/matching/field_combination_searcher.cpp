/*
 * Collects connected groups of gems by flood fill, each with its cells, its colour and a matrix of
 * its bounding box. Both public searches call prepare first and then grow regions from start cells
 * into one shared buffer, where a region is kept by raising found. Multicolour gems join the
 * colours they touch, so regions may overlap. The stamps in checkedBy tell which cells the current
 * exploration has reached.
 */
#include "board/matching/field_combination_searcher.h"

#include <algorithm>

namespace {
constexpr std::size_t MIN_ITEMS_IN_COMBINE = 3;
constexpr int JET_STYLE_COMBINE_SIDE = 2;
// In this order a multicolour gem is matched with what is around it; of equal matches the first is carried out first.
constexpr GridPosition NEIGHBOURS[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};

bool hasGem(const Cell* cell) { return cell && cell->entity && cell->entity->is(EntityTypes::GEM); }
bool isMulticolor(const Cell* cell) { return hasGem(cell) && cell->entity->gemColor() == GemColors::MULTICOLOR; }
} // namespace

std::span<const RawCombination> FieldCombinationSearcher::findAllRawCombinations() {
    prepare();
    keepsRepeats = false;
    // isChecked covers just the region explored last, so a cell of an earlier region may be
    // explored again; isKnown then drops the repeat.
    for (Cell* cell : model->getAllCells())
        if (hasGem(cell) && !isChecked(*cell) && canBeMached(*cell->entity)) searchByColorType(*cell);
    return {regions.data(), found};
}

// The cell must hold a piece, because searchCombination reads its colour unchecked.
std::span<const RawCombination> FieldCombinationSearcher::getRawCombinationsByColor(Cell& cellForCheck) {
    prepare();
    keepsRepeats = true;
    // Multicolour gems side by side are one: each also belongs to what the others touch.
    std::vector<Cell*> joined{&cellForCheck};
    // The list grows inside the loop, so it is walked by index; an iterator might not survive
    // push_back.
    for (std::size_t i = 0; i < joined.size(); ++i) {
        searchByColorType(*joined[i]);
        if (!isMulticolor(joined[i])) break;
        for (const GridPosition offset : NEIGHBOURS)
            if (Cell* next = model->getCell(joined[i]->positionInModel + offset);
                isMulticolor(next) && canBeMached(*next->entity) && std::ranges::find(joined, next) == joined.end())
                joined.push_back(next);
    }
    return {regions.data(), found};
}

void FieldCombinationSearcher::prepare() {
    found = 0;
    // Stamps start at 0 and exploration at 1, so no cell counts as checked before the first
    // region.
    exploration = 1;
    checkedBy.assign(static_cast<std::size_t>(model->levelSize.x * model->levelSize.y), 0);
}

// A multicolour gem takes the colours around it.
void FieldCombinationSearcher::searchByColorType(Cell& cell) {
    if (!isMulticolor(&cell)) return searchCombination(cell);
    for (const GridPosition offset : NEIGHBOURS)
        if (Cell* neighbour = model->getCell(cell.positionInModel + offset); hasGem(neighbour) && canBeMached(*neighbour->entity))
            searchCombination(*neighbour);
}

void FieldCombinationSearcher::searchCombination(Cell& start) {
    // A rejected region leaves found alone, and the next search writes over the same slot.
    if (found == regions.size()) regions.emplace_back();
    RawCombination& region = regions[found];
    region.tempCells.clear();
    region.combinationColor = static_cast<GemColors>(start.entity->subtype);

    // A multicolour gem belongs to every region it touches, but hands on only the region's own colour.
    exploration++;
    // Cells are marked when they are stacked, not when they are taken off, so none can enter the
    // region twice. isKnown relies on this when it compares sizes.
    check(start);
    neighborsStack.assign(1, &start);
    while (!neighborsStack.empty()) {
        const Cell& current = *region.tempCells.emplace_back(neighborsStack.back());
        neighborsStack.pop_back();
        const GemColors color = current.entity->gemColor();
        for (const GridPosition offset : NEIGHBOURS) {
            Cell* neighbour = model->getCell(current.positionInModel + offset);
            if (!hasGem(neighbour) || isChecked(*neighbour)) continue;
            const GemColors next = neighbour->entity->gemColor();
            // In a red region, red leads on to red and multicolour, and so does multicolour, but
            // neither leads to blue.
            const bool joins = next == color || next == GemColors::MULTICOLOR ||
                               (color == GemColors::MULTICOLOR && next == region.combinationColor);
            if (!joins || !canBeMached(*neighbour->entity)) continue;
            check(*neighbour);
            neighborsStack.push_back(neighbour);
        }
    }

    if (region.tempCells.size() < MIN_ITEMS_IN_COMBINE || (!keepsRepeats && isKnown(region))) return;
    createAndFillRawCombinationMatrix(region);
    if (isCorrectCombination(region)) found++;
}

// The cells of the region explored last are the checked ones.
bool FieldCombinationSearcher::isKnown(const RawCombination& region) const {
    return std::any_of(regions.begin(), regions.begin() + static_cast<std::ptrdiff_t>(found), [&](const RawCombination& other) {
        return other.combinationColor == region.combinationColor && other.tempCells.size() == region.tempCells.size() &&
               std::ranges::all_of(other.tempCells, [&](const Cell* cell) { return isChecked(*cell); });
    });
}

void FieldCombinationSearcher::createAndFillRawCombinationMatrix(RawCombination& region) const {
    GridPosition low = region.tempCells[0]->positionInModel, high = low;
    for (const Cell* cell : region.tempCells) {
        const GridPosition p = cell->positionInModel;
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    region.origin = low;
    // Both corners belong to the box: columns 2 to 4 give 4 - 2 + 1 = 3.
    region.matrixSize = high - low + GridPosition{1, 1};
    region.rawCellMatrix.assign(static_cast<std::size_t>(region.matrixSize.x * region.matrixSize.y), nullptr);
    for (Cell* cell : region.tempCells) {
        const GridPosition p = cell->positionInModel - low;
        // Stored column by column: in a box 3 wide and 2 high, offset (2, 1) lands at 2 * 2 + 1 =
        // 5.
        region.rawCellMatrix[p.x * region.matrixSize.y + p.y] = cell;
    }
}

// A full square, or anything that reaches over three columns or rows.
bool FieldCombinationSearcher::isCorrectCombination(const RawCombination& region) const {
    const auto [width, height] = region.matrixSize;
    // Three cells in an L fit a 2 by 2 box and fail; four fill it and pass. A zigzag three columns
    // wide passes too, though it has no straight line of three.
    return width > JET_STYLE_COMBINE_SIDE || height > JET_STYLE_COMBINE_SIDE ||
           region.tempCells.size() == JET_STYLE_COMBINE_SIDE * JET_STYLE_COMBINE_SIDE;
}
