#pragma once

#include "SecondEngine/Core/BoardSpace.h"
#include "SecondEngine/Core/Directions.h"

#include <vector>

namespace PuzzleGame {

// The cells that one cell is linked to. Falling blocks try the straight primaryLink first, then the alternateLinks in
// their order.
struct LinkedCellSet {
    static constexpr Vector3Int INVALID{-1, -1, -1};

    Vector3Int primaryLink = INVALID;
    std::vector<Vector3Int> alternateLinks;

    // The order of the alternate links doesn't matter.
    friend bool operator==(const LinkedCellSet &a, const LinkedCellSet &b);
    static void Describe(TypeDescription<LinkedCellSet> type);
};

// The links along which blocks fall from cell to cell. A board has no fixed direction for "down": each cell may have
// one straight link and any number of slides. The links are kept in both directions, since an empty cell looks for
// blocks that could fill it.
class LinkedCells {
public:
    // The directions of the default links, which cells get if files give them no links. If null, there are no default
    // links.
    Ref<DirectionSet> DefaultDestinationDirections;

    // Removes all links. Set those that differ from the default links before PopulateDefaultLinks adds the rest.
    void Initialize(const PuzzleGame::BoardSpace &space);
    const PuzzleGame::BoardSpace *BoardSpace() const { return boardSpace; }
    void SetDestinations(const Vector3Int &cell, const LinkedCellSet &set) { Put(cellDestinations, cell, set); }
    void SetOrigins(const Vector3Int &cell, const LinkedCellSet &set) { Put(cellOrigins, cell, set); }

    void SetPrimaryLink(const Vector3Int &cell, const Vector3Int &destination);
    void ClearPrimaryLink(const Vector3Int &cell, const Vector3Int &destination);
    void SetAlternateLink(const Vector3Int &cell, const Vector3Int &destination);
    void ClearAlternateLink(const Vector3Int &cell, const Vector3Int &destination);
    void ClearLinksToHere(const Vector3Int &cell);
    void ClearLinksFromHere(const Vector3Int &cell);
    void ClearAllLinks(const Vector3Int &cell);
    void SetDefaultLinks(const Vector3Int &cell);
    void SetDefaultsLinkingHere(const Vector3Int &cell);
    // Adds the default links to all cells without links.
    void PopulateDefaultLinks();
    // Reports and removes links that close a circle, since code that follows straight links would never end.
    void CutCircles();
    // Returns the default links from the cell or, with a scalar of -1, those that lead to it.
    LinkedCellSet DefaultLinksOf(const Vector3Int &cell, int32_t scalar) const;

    // Whether the cell has a straight link to another one. If not, `destination` becomes INVALID.
    bool TryGetPrimaryDestination(const Vector3Int &cell, Vector3Int &destination) const {
        return TryGetPrimaryCellLink(cell, cellDestinations, destination);
    }
    bool TryGetPrimaryOrigin(const Vector3Int &cell, Vector3Int &origin) const {
        return TryGetPrimaryCellLink(cell, cellOrigins, origin);
    }
    // Null if the cell has no links.
    const std::vector<Vector3Int> *GetAlternateDestinations(const Vector3Int &cell) const {
        return GetAlternateCellLinks(cell, cellDestinations);
    }
    const std::vector<Vector3Int> *GetAlternateOrigins(const Vector3Int &cell) const {
        return GetAlternateCellLinks(cell, cellOrigins);
    }
    const LinkedCellSet *DestinationsOf(const Vector3Int &cell) const { return Find(cellDestinations, cell); }
    const LinkedCellSet *OriginsOf(const Vector3Int &cell) const { return Find(cellOrigins, cell); }

    // Grows with every link that changes.
    uint32_t Changes() const { return changes; }

    // The functions below take and return cell numbers, for rules that follow many links. -1 stands for no cell.

    int32_t PrimaryDestination(int32_t number) const { return At(cellDestinations, number).primary; }
    int32_t PrimaryOrigin(int32_t number) const { return At(cellOrigins, number).primary; }
    const std::vector<int32_t> &AlternateDestinations(int32_t number) const {
        return At(cellDestinations, number).alternates;
    }
    const std::vector<int32_t> &AlternateOrigins(int32_t number) const { return At(cellOrigins, number).alternates; }

    static void Describe(TypeDescription<LinkedCells> type);

private:
    struct Links {
        bool isSet = false;
        int32_t primary = -1;
        std::vector<int32_t> alternates;
        LinkedCellSet set;
    };
    // Links by the numbers of their cells.
    using Map = std::vector<Links>;

    static const Links &At(const Map &map, int32_t number) {
        return size_t(number) < map.size() ? map[size_t(number)] : noLinks;
    }
    const LinkedCellSet *Find(const Map &map, const Vector3Int &cell) const;
    void Put(Map &map, const Vector3Int &cell, const LinkedCellSet &set);
    // Changes the links of a cell, which may have had none.
    template <typename Change>
    void Edit(Map &map, const Vector3Int &cell, const Change &change);
    bool TryGetPrimaryCellLink(const Vector3Int &cell, const Map &map, Vector3Int &linked) const;
    const std::vector<Vector3Int> *GetAlternateCellLinks(const Vector3Int &cell, const Map &map) const;

    static const Links noLinks;

    // The layer of the links. Files set it, but no code reads it.
    Ref<Trait> depth;
    const PuzzleGame::BoardSpace *boardSpace = nullptr;
    Map cellDestinations, cellOrigins;
    uint32_t changes = 0;
};

}
