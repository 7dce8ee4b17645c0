#include "SecondEngine/Falling/LinkedCells.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace PuzzleGame {

void LinkedCellSet::Describe(TypeDescription<LinkedCellSet> type) {
    type.Fields<&LinkedCellSet::primaryLink, &LinkedCellSet::alternateLinks>();
}

bool operator==(const LinkedCellSet &a, const LinkedCellSet &b) {
    return a.primaryLink == b.primaryLink && a.alternateLinks.size() == b.alternateLinks.size() &&
           std::ranges::all_of(b.alternateLinks,
                               [&](const Vector3Int &cell) { return std::ranges::count(a.alternateLinks, cell) > 0; });
}

void LinkedCells::Describe(TypeDescription<LinkedCells> type) {
    type.Fields<&LinkedCells::depth>().Field<&LinkedCells::DefaultDestinationDirections>(
        "defaultDestinationDirections");
}

LinkedCellSet &LinkedCells::Map::Require(int32_t number) {
    if (size_t(number) >= sets.size())
        sets.resize(size_t(number) + 1);
    std::optional<LinkedCellSet> &set = sets[size_t(number)];
    return set ? *set : set.emplace();
}

void LinkedCells::Map::Remove(int32_t number) {
    if (size_t(number) < sets.size())
        sets[size_t(number)].reset();
}

void LinkedCells::Initialize(const PuzzleGame::BoardSpace &space) {
    boardSpace = &space;
    cellDestinations.Clear();
    cellOrigins.Clear();
}

// Links lead between cells of the board, so each has a number.
LinkedCellSet &LinkedCells::Require(Map &map, const Vector3Int &cell) {
    const int32_t number = boardSpace->NumberOf(cell);
    if (number < 0)
        throw MissingKeyError("The board has no cell " + ToText(cell));
    return map.Require(number);
}

void LinkedCells::SetPrimaryLink(const Vector3Int &cell, const Vector3Int &destination) {
    Require(cellDestinations, cell).primaryLink = destination;
    Require(cellOrigins, destination).primaryLink = cell;
}

void LinkedCells::ClearPrimaryLink(const Vector3Int &cell, const Vector3Int &destination) {
    Require(cellDestinations, cell).primaryLink = LinkedCellSet::INVALID;
    Require(cellOrigins, destination).primaryLink = LinkedCellSet::INVALID;
}

void LinkedCells::SetAlternateLink(const Vector3Int &cell, const Vector3Int &destination) {
    const auto add = [](std::vector<Vector3Int> &links, const Vector3Int &linked) {
        if (std::ranges::count(links, linked) == 0)
            links.push_back(linked);
    };
    add(Require(cellDestinations, cell).alternateLinks, destination);
    add(Require(cellOrigins, destination).alternateLinks, cell);
}

void LinkedCells::ClearAlternateLink(const Vector3Int &cell, const Vector3Int &destination) {
    std::erase(Require(cellDestinations, cell).alternateLinks, destination);
    std::erase(Require(cellOrigins, destination).alternateLinks, cell);
}

void LinkedCells::ClearLinksToHere(const Vector3Int &cell) {
    const LinkedCellSet *found = Find(cellOrigins, cell);
    if (!found)
        return;
    const LinkedCellSet origins = *found;
    if (boardSpace->Contains(origins.primaryLink))
        ClearPrimaryLink(origins.primaryLink, cell);
    for (size_t i = origins.alternateLinks.size(); i-- > 0;) {
        if (boardSpace->Contains(origins.alternateLinks[i]))
            ClearAlternateLink(origins.alternateLinks[i], cell);
    }
}

void LinkedCells::ClearLinksFromHere(const Vector3Int &cell) {
    const LinkedCellSet *found = Find(cellDestinations, cell);
    if (!found)
        return;
    const LinkedCellSet destinations = *found;
    if (boardSpace->Contains(destinations.primaryLink))
        ClearPrimaryLink(cell, destinations.primaryLink);
    for (size_t i = destinations.alternateLinks.size(); i-- > 0;) {
        if (boardSpace->Contains(destinations.alternateLinks[i]))
            ClearAlternateLink(cell, destinations.alternateLinks[i]);
    }
}

void LinkedCells::ClearAllLinks(const Vector3Int &cell) {
    ClearLinksToHere(cell);
    ClearLinksFromHere(cell);
    const int32_t number = boardSpace->NumberOf(cell);
    cellDestinations.Remove(number);
    cellOrigins.Remove(number);
}

void LinkedCells::SetDefaultLinks(const Vector3Int &cell) {
    const LinkedCellSet links = DefaultLinksOf(cell, 1);
    if (links.primaryLink != LinkedCellSet::INVALID)
        SetPrimaryLink(cell, links.primaryLink);
    for (const Vector3Int &destination : links.alternateLinks)
        SetAlternateLink(cell, destination);
}

void LinkedCells::SetDefaultsLinkingHere(const Vector3Int &cell) {
    const LinkedCellSet links = DefaultLinksOf(cell, -1);
    if (links.primaryLink != LinkedCellSet::INVALID)
        SetPrimaryLink(links.primaryLink, cell);
    for (const Vector3Int &origin : links.alternateLinks)
        SetAlternateLink(origin, cell);
}

LinkedCellSet LinkedCells::DefaultLinksOf(const Vector3Int &cell, int32_t scalar) const {
    LinkedCellSet links;
    if (!DefaultDestinationDirections)
        return links;
    if (const Vector3Int linked = cell + DefaultDestinationDirections->primaryDirection * scalar;
        boardSpace->Contains(linked))
        links.primaryLink = linked;
    for (const Vector3Int &direction : DefaultDestinationDirections->alternateDirections) {
        if (const Vector3Int linked = cell + direction * scalar; boardSpace->Contains(linked))
            links.alternateLinks.push_back(linked);
    }
    return links;
}

void LinkedCells::PopulateDefaultLinks() {
    if (!DefaultDestinationDirections)
        return;
    for (const Vector3Int &cell : boardSpace->Cells()) {
        if (!DestinationsOf(cell))
            Require(cellDestinations, cell) = DefaultLinksOf(cell, 1);
        if (!OriginsOf(cell))
            Require(cellOrigins, cell) = DefaultLinksOf(cell, -1);
    }
}

}
