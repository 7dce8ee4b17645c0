/*
 * Stores the links out of each cell and into each cell in two maps, indexed by cell number. The
 * methods that set or clear a single link change both maps, while SetDestinations and SetOrigins
 * write one each. Set links go through Put, which also translates cells into numbers, so that
 * rules can follow links without looking up cells. After Initialize come the special links, then
 * PopulateDefaultLinks. An entry without links still counts as set and keeps the defaults away.
 */
#include "SecondEngine/Falling/LinkedCells.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

#include <algorithm>

namespace PuzzleGame {

void LinkedCellSet::Describe(TypeDescription<LinkedCellSet> type) {
    type.Fields<&LinkedCellSet::primaryLink, &LinkedCellSet::alternateLinks>();
}

bool operator==(const LinkedCellSet &a, const LinkedCellSet &b) {
    // Looks in one direction only: with equal sizes and no cell listed twice, it is enough that
    // `a` has each cell of `b`.
    return a.primaryLink == b.primaryLink && a.alternateLinks.size() == b.alternateLinks.size() &&
           std::ranges::all_of(b.alternateLinks,
                               [&](const Vector3Int &cell) { return std::ranges::count(a.alternateLinks, cell) > 0; });
}

void LinkedCells::Describe(TypeDescription<LinkedCells> type) {
    type.Fields<&LinkedCells::depth>().Field<&LinkedCells::DefaultDestinationDirections>(
        "defaultDestinationDirections");
}

// The shared answer for cells without an entry, which lets At return a reference in every case.
const LinkedCells::Links LinkedCells::noLinks;

void LinkedCells::Initialize(const PuzzleGame::BoardSpace &space) {
    boardSpace = &space;
    cellDestinations.clear();
    cellOrigins.clear();
}

const LinkedCellSet *LinkedCells::Find(const Map &map, const Vector3Int &cell) const {
    // Before Initialize, the number is -1. At turns that into the largest size_t, which lies
    // outside the map, and so returns noLinks.
    const Links &links = At(map, boardSpace ? boardSpace->NumberOf(cell) : -1);
    return links.isSet ? &links.set : nullptr;
}

bool LinkedCells::TryGetPrimaryCellLink(const Vector3Int &cell, const Map &map, Vector3Int &linked) const {
    const LinkedCellSet *set = Find(map, cell);
    linked = set ? set->primaryLink : LinkedCellSet::INVALID;
    return linked != LinkedCellSet::INVALID;
}

const std::vector<Vector3Int> *LinkedCells::GetAlternateCellLinks(const Vector3Int &cell, const Map &map) const {
    const LinkedCellSet *set = Find(map, cell);
    return set ? &set->alternateLinks : nullptr;
}

// Throws if the cell isn't on the board, since links only lead between its cells.
void LinkedCells::Put(Map &map, const Vector3Int &cell, const LinkedCellSet &set) {
    ++changes;
    const int32_t number = boardSpace->NumberOf(cell);
    if (number < 0)
        throw MissingKeyError("The board has no cell " + ToText(cell));
    if (size_t(number) >= map.size())
        map.resize(size_t(number) + 1);
    Links &links = map[size_t(number)];
    // `set` keeps the cells as they were given, but `alternates` gets only those on the board. It
    // can be shorter than set.alternateLinks, so an index into one doesn't fit the other.
    links = {true, boardSpace->NumberOf(set.primaryLink), {}, set};
    for (const Vector3Int &alternate : set.alternateLinks) {
        if (const int32_t linked = boardSpace->NumberOf(alternate); linked >= 0)
            links.alternates.push_back(linked);
    }
}

template <typename Change>
void LinkedCells::Edit(Map &map, const Vector3Int &cell, const Change &change) {
    const LinkedCellSet *known = Find(map, cell);
    // Changes a copy, since Put may resize the map and thereby move the entry that `known` points
    // to.
    LinkedCellSet set = known ? *known : LinkedCellSet();
    change(set);
    Put(map, cell, set);
}

void LinkedCells::SetPrimaryLink(const Vector3Int &cell, const Vector3Int &destination) {
    Edit(cellDestinations, cell, [&](LinkedCellSet &set) { set.primaryLink = destination; });
    Edit(cellOrigins, destination, [&](LinkedCellSet &set) { set.primaryLink = cell; });
}

void LinkedCells::ClearPrimaryLink(const Vector3Int &cell, const Vector3Int &destination) {
    // Both entries stay set, only without a straight link, so PopulateDefaultLinks won't bring the
    // default link back.
    const auto clear = [](LinkedCellSet &set) { set.primaryLink = LinkedCellSet::INVALID; };
    Edit(cellDestinations, cell, clear);
    Edit(cellOrigins, destination, clear);
}

void LinkedCells::SetAlternateLink(const Vector3Int &cell, const Vector3Int &destination) {
    // The inner function holds a reference to the cell given to `add`. That works because `cell`
    // and `destination` outlive both calls of Edit.
    const auto add = [](const Vector3Int &linked) {
        return [&linked](LinkedCellSet &set) {
            if (std::ranges::count(set.alternateLinks, linked) == 0)
                set.alternateLinks.push_back(linked);
        };
    };
    Edit(cellDestinations, cell, add(destination));
    Edit(cellOrigins, destination, add(cell));
}

void LinkedCells::ClearAlternateLink(const Vector3Int &cell, const Vector3Int &destination) {
    Edit(cellDestinations, cell, [&](LinkedCellSet &set) { std::erase(set.alternateLinks, destination); });
    Edit(cellOrigins, destination, [&](LinkedCellSet &set) { std::erase(set.alternateLinks, cell); });
}

void LinkedCells::ClearLinksToHere(const Vector3Int &cell) {
    const LinkedCellSet *found = Find(cellOrigins, cell);
    if (!found)
        return;
    // A copy, since the calls below rewrite the entry that `found` points to.
    const LinkedCellSet origins = *found;
    // The link may be INVALID or lead off the board, and Put would throw for such a cell.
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
    // Copied for the same reason as in ClearLinksToHere: clearing a link replaces this cell's own
    // entry.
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
    // Counted by hand, since the entries below are reset without Put.
    ++changes;
    const size_t number = size_t(boardSpace->NumberOf(cell));
    for (Map *map : {&cellDestinations, &cellOrigins}) {
        // Resets the whole entry, so that the cell counts as one without links and
        // PopulateDefaultLinks can fill it again. A cell off the board has a negative number,
        // which becomes a huge size_t and fails the check.
        if (number < map->size())
            (*map)[number] = {};
    }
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

// Steps from the cell along each default direction, or against it with a scalar of -1, and leaves
// out cells that aren't on the board. With a primaryDirection of (0, -1, 0), the cell (2, 3, 0)
// gets (2, 2, 0) as its destination for 1, and (2, 4, 0) as its origin for -1.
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
        // Each map is filled on its own, so a cell with an entry in only one of them still gets
        // defaults in the other. On a board without special links both sides agree, since the step
        // back from a destination leads to its origin.
        if (!DestinationsOf(cell))
            SetDestinations(cell, DefaultLinksOf(cell, 1));
        if (!OriginsOf(cell))
            SetOrigins(cell, DefaultLinksOf(cell, -1));
    }
}

void LinkedCells::CutCircles() {
    for (Map *map : {&cellDestinations, &cellOrigins}) {
        for (const Vector3Int &cell : boardSpace->Cells()) {
            int32_t linked = boardSpace->NumberOf(cell);
            // A path without a circle passes each entry at most once, so a walk that is still on a
            // cell after size + 1 steps must be in a circle. With three entries and the links 0 to
            // 1, 1 to 2 and 2 to 1, the walk from 0 visits 1, 2, 1, 2 and stops at 2.
            for (size_t steps = map->size() + 1; linked >= 0 && steps > 0; --steps)
                linked = At(*map, linked).primary;
            if (linked < 0)
                continue;
            Console::Error("The links of the cell " + ToText(cell) + " lead in a circle");
            // Cuts the link of the cell where the walk stopped, which surely lies in the circle.
            // The cell in the message is where the walk began and may only lead into it. In the
            // example, 2 loses its link, and the path 0, 1, 2 remains.
            Edit(*map, boardSpace->CellAt(linked),
                 [](LinkedCellSet &set) { set.primaryLink = LinkedCellSet::INVALID; });
        }
    }
}

}
