#pragma once

#include "SecondEngine/Core/BoardSpace.h"
#include "SecondEngine/Core/Directions.h"

#include <vector>

namespace PuzzleGame {

// Where the ways from one cell lead: straight, and aside in this order.
struct LinkedCellSet {
    static constexpr Vector3Int INVALID{-1, -1, -1};

    Vector3Int primaryLink = INVALID;
    std::vector<Vector3Int> alternateLinks;

    // The order of the alternate ones doesn't matter.
    friend bool operator==(const LinkedCellSet &a, const LinkedCellSet &b);
    static void Describe(TypeDescription<LinkedCellSet> type);
};

// The ways on which blocks fall. A board has no down of its own: each cell may have one straight way out and any number
// of slides. The graph is kept in both directions, as an empty cell looks for what could fill it.
class LinkedCells {
public:
    // Makes the links that no file says. None, and there are only those.
    Ref<DirectionSet> DefaultDestinationDirections;

    // Of a new load: the links that differ from the default ones come next.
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
    // For all cells that have none yet.
    void PopulateDefaultLinks();
    // Whatever follows straight links must come to an end: one that closes a circle is reported and cut.
    void CutCircles();
    // What those of the cell would be; backwards with -1.
    LinkedCellSet DefaultLinksOf(const Vector3Int &cell, int32_t scalar) const;

    // False, and INVALID, where there is none.
    bool TryGetPrimaryDestination(const Vector3Int &cell, Vector3Int &destination) const {
        return TryGetPrimaryCellLink(cell, cellDestinations, destination);
    }
    bool TryGetPrimaryOrigin(const Vector3Int &cell, Vector3Int &origin) const {
        return TryGetPrimaryCellLink(cell, cellOrigins, origin);
    }
    // Or none.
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

    // The same by the numbers of cells, for rules that follow many links. -1 for none.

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
    // By the numbers of cells.
    using Map = std::vector<Links>;

    static const Links &At(const Map &map, int32_t number) {
        return size_t(number) < map.size() ? map[size_t(number)] : noLinks;
    }
    const LinkedCellSet *Find(const Map &map, const Vector3Int &cell) const;
    void Put(Map &map, const Vector3Int &cell, const LinkedCellSet &set);
    // Changes one set, which may be new.
    template <typename Change>
    void Edit(Map &map, const Vector3Int &cell, const Change &change);
    bool TryGetPrimaryCellLink(const Vector3Int &cell, const Map &map, Vector3Int &linked) const;
    const std::vector<Vector3Int> *GetAlternateCellLinks(const Vector3Int &cell, const Map &map) const;

    static const Links noLinks;

    // The trait of the layer that the links lie in.
    Ref<Trait> depth;
    const PuzzleGame::BoardSpace *boardSpace = nullptr;
    Map cellDestinations, cellOrigins;
    uint32_t changes = 0;
};

}
