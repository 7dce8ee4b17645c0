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
    using Definitions = std::vector<Ref<DataAsset>>;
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

    // As a board with these definitions has them now.
    Orders Find(const Definitions &definitions);

    // Blocks mean the same in the new orders as they did in the others, also those that name no entry and so have the
    // usual one. They don't follow a change of a list that many levels share. Whether any has another place there.
    bool Renumber(MatchGame::BlockData &block, const Orders &before, const Orders &now) const;
    bool Renumber(MatchGame::BoardModel &board, const Orders &before, const Orders &now) const;
    // The same for all blocks that the asset has, such as those that a spawner brings.
    bool Renumber(DataAsset &asset, const Orders &before, const Orders &now) const;
    // What its file has besides the edited asset. All boards there have the same lists.
    static Definitions PartsBeside(const DataAsset &edited);
    // The same for all of that, and for what can be undone there.
    bool RenumberBeside(const DataAsset &edited, const Orders &before, const Orders &now) const;
    // They have been saved: what is gone doesn't come back any more.
    void ForgetGone();

    using Keys = std::vector<MatchGame::BlockDataField::Key>;
    // By which blocks refer to lists that are edited with the board.
    static Keys OwnKeys(const Definitions &definitions);
    // The block names its usual entries.
    static void NameEntries(MatchGame::BlockData &block, const Keys &keys);

private:
    template <typename Block>
    bool RenumberBlock(Block &block, const MatchGame::BlockDefinition *kind, const Orders &before,
                       const Orders &now) const;
    std::vector<int32_t> NumbersOf(const std::vector<Entry> &entries, const std::vector<int32_t> &before);
    int32_t PlaceOf(int32_t place, const std::vector<int32_t> &before, const std::vector<int32_t> &now) const;

    // By number.
    std::vector<Entry> known;
    Orders last;
};

}
