#pragma once

#include "MatchGame/Board/BoardDefinition.h"

#include <array>

namespace LevelEditor {

// The lists of a board to whose entries its blocks refer by place: spawners, ways to turn, what containers take, and
// what placeholders stand for. Blocks keep their entries when these come, go and move.
//
// Each entry has a number of its own as long as the editor is open. Where it is gone, blocks have a place below -1, by
// which they find it again when it is back.
class NumberedLists {
public:
    // The numbers of the entries, as they stand in the list.
    struct Order {
        Ref<DataAsset> list;
        std::vector<int32_t> numbers;
        bool operator==(const Order &) const = default;
    };
    using Orders = std::array<Order, 4>;
    struct Entry {
        Ref<DataAsset> asset;
        // In place of one, for what stands in the list itself.
        std::string text;
        bool IsEmpty() const { return !asset && text.empty(); }
        bool operator==(const Entry &) const = default;
    };
    // Of a block or its looks: the places in these lists.
    using Fields = std::vector<MatchGame::BlockDataField *>;

    // As the board has them now. Lists that many levels share are empty here: no level changes them.
    Orders Find(const MatchGame::BoardStateDefinition &state);

    static Fields FieldsOf(MatchGame::BlockData &block);
    static Fields FieldsOf(MatchGame::BoardModel &board);
    // They mean the same in the new orders as they did in the others. Whether any has another place there.
    bool Renumber(const Fields &fields, const Orders &before, const Orders &now) const;
    // In files, -1 is whatever is gone. Whether anything was.
    static bool ForgetGone(const Fields &fields);

private:
    std::vector<int32_t> NumbersOf(const std::vector<Entry> &entries, const std::vector<int32_t> &before);
    int32_t PlaceOf(int32_t place, const std::vector<int32_t> &before, const std::vector<int32_t> &now) const;

    // By number.
    std::vector<Entry> known;
    Orders last;
};

}
