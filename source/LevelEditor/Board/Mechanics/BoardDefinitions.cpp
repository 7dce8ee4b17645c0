/*
 * Maintains the list of definitions that a board refers to. ListOwn brings it in line with the
 * configurations in the board's own file, whereas ListShared and UnlistShared add or remove a
 * single asset. Legends give letters of the board their meaning, so these two try the change on a
 * copy of the list and adopt it only if the letters in use still read the same. Both return false
 * if they left the list as it was.
 */
#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"

#include "Foundation/Text.h"
#include "LevelEditor/Files/AssetStore.h"
#include "MatchGame/Board/BoardLegend.h"
#include "MatchGame/Levels/AbstractsConfig.h"

#include <algorithm>

namespace LevelEditor::BoardDefinitions {

using namespace MatchGame;
using Definitions = std::vector<Ref<DataAsset>>;

// Compares the exact type, so an asset of a derived class counts as another kind. Gives the end of
// the list if there is none.
static Definitions::iterator FirstOfKind(Definitions &definitions, const DataAsset &asset) {
    return std::ranges::find_if(definitions,
                                [&](const Ref<DataAsset> &each) { return each && typeid(*each) == typeid(asset); });
}

// Whether the asset is a configuration that a board must list if both are in the same file.
static bool ConfiguresBoard(const DataAsset *asset) {
    return dynamic_cast<const AbstractMechanicsConfigDefinition *>(asset) ||
           dynamic_cast<const AbstractsConfig *>(asset);
}

bool ListOwn(BoardStateDefinition &state) {
    Definitions own;
    for (const auto &[key, part] : AssetStore::Current().PartsBeside(state)) {
        if (!key.empty() && ConfiguresBoard(part.Get()))
            own.push_back(part);
    }
    const std::string &identifier = state.Identifier();
    // Both "abc" and "abc#2" give "abc#". The closing "#" keeps the parts of a file "abcd" from
    // matching.
    const std::string parts = identifier.substr(0, identifier.find('#')) + "#";
    // Assets without an identifier count as parts of this file, as new parts only get one when the file is loaded
    // again.
    const auto isGone = [&](const Ref<DataAsset> &listed) {
        // Drops empty entries, and configurations of this file that are no longer among its parts.
        // Configurations from other files stay, as does whatever isn't a configuration.
        return !listed || ((listed->Identifier().empty() || listed->Identifier().starts_with(parts)) &&
                           ConfiguresBoard(listed.Get()) && !std::ranges::count(own, listed));
    };
    bool hasChanged = std::erase_if(state.definitions, isGone) > 0;
    // Without another of its type, a configuration goes to the end of the list. If two of the same
    // type are both missing, the later one ends up in front of the earlier one.
    for (const Ref<DataAsset> &config : own) {
        if (std::ranges::count(state.definitions, config))
            continue;
        // Inserted before any other configuration of the same type, as only the first one is used.
        state.definitions.insert(FirstOfKind(state.definitions, *config), config);
        hasChanged = true;
    }
    return hasChanged;
}

// Two or more boards in the file give null just as none does, since it would be unclear which one
// is meant.
Ref<BoardStateDefinition> OnlyBoardBeside(const DataAsset &asset) {
    Ref<BoardStateDefinition> only;
    for (const auto &[key, part] : AssetStore::Current().PartsBeside(asset)) {
        auto *const board = dynamic_cast<BoardStateDefinition *>(part.Get());
        if (board && only)
            return nullptr;
        if (board)
            only = board;
    }
    return only;
}

// The first argument only tells in which file to look, the second only which type to look for.
const DataAsset *ListedOfKind(const DataAsset &asset, const DataAsset &kind) {
    const Ref<BoardStateDefinition> board = OnlyBoardBeside(asset);
    if (!board)
        return nullptr;
    const auto found = FirstOfKind(board->definitions, kind);
    return found == board->definitions.end() ? nullptr : found->Get();
}

namespace {

// Reads the legends in the order of the list and passes over other definitions.
StoredBoard LettersOf(const Definitions &definitions) {
    StoredBoard letters;
    for (const Ref<DataAsset> &definition : definitions) {
        if (const auto *const legend = dynamic_cast<const BoardLegend *>(definition.Get()))
            legend->AddTo(letters);
    }
    return letters;
}

// A letter passes if the board defines it itself, if it had no meaning before, or if its meaning
// is still the same. If "a" meant X and now means Y, a row with "a" fails, while a "b" that was
// unknown passes even if it has a meaning now.
template <typename Entries>
bool IsSameFor(const std::vector<std::string> &rows, const Entries &own, const Entries &before, const Entries &after) {
    return std::ranges::all_of(rows, [&](const std::string &row) {
        // Goes by characters rather than bytes, because a letter outside ASCII takes several bytes
        // in UTF-8.
        return std::ranges::all_of(ToUtf32(row), [&](char32_t character) {
            const std::string letter = ToUtf8(std::u32string(1, character));
            const auto known = before.find(letter), now = after.find(letter);
            return own.contains(letter) || known == before.end() ||
                   (now != after.end() && known->second == now->second);
        });
    });
}

// Tiles and blocks have separate tables, so each kind of row is compared with its own letters.
bool ReadsTheSame(const StoredBoard &board, const StoredBoard &before, const StoredBoard &after) {
    return IsSameFor(board.tileRows, board.tiles, before.tiles, after.tiles) &&
           std::ranges::all_of(board.layers, [&](const std::vector<std::string> &rows) {
               return IsSameFor(rows, board.blocks, before.blocks, after.blocks);
           });
}

}

// The letters must read the same both for the board as it is now and for the one passed as before;
// either can prevent the change.
bool ListShared(BoardStateDefinition &state, DataAsset &asset, const StoredBoard &before) {
    Definitions &definitions = state.definitions;
    if (std::ranges::count(definitions, &asset, &Ref<DataAsset>::Get))
        return false;
    if (!dynamic_cast<const BoardLegend *>(&asset)) {
        // Behind another configuration of its type the asset would have no effect, so it isn't
        // added.
        if (FirstOfKind(definitions, asset) != definitions.end())
            return false;
        definitions.push_back(&asset);
        return true;
    }
    Definitions wanted = definitions;
    const auto common = std::find_if(wanted.rbegin(), wanted.rend(), [](const Ref<DataAsset> &each) {
        return dynamic_cast<const BoardLegend *>(each.Get());
    });
    // Goes right before the last legend, or to the front if there is none. A reverse iterator's
    // base is one past its element, hence the minus 1: with a configuration, L1 and L2 listed, the
    // new legend lands between L1 and L2.
    wanted.insert(common == wanted.rend() ? wanted.begin() : common.base() - 1, &asset);
    const StoredBoard now = LettersOf(definitions), then = LettersOf(wanted);
    if (!ReadsTheSame(state.boardModel, now, then) || !ReadsTheSame(before, now, then))
        return false;
    definitions = std::move(wanted);
    return true;
}

bool UnlistShared(BoardStateDefinition &state, const DataAsset &asset, const StoredBoard &before) {
    Definitions kept = state.definitions;
    // Nothing was erased, so the asset wasn't listed.
    if (std::erase_if(kept, [&](const Ref<DataAsset> &each) { return each.Get() == &asset; }) == 0)
        return false;
    const StoredBoard now = LettersOf(state.definitions), then = LettersOf(kept);
    // A legend can't be removed while either board uses a letter whose meaning would be lost or
    // changed by it. Letters that the board defines itself, or that another legend explains in the
    // same way, don't prevent the removal.
    if (!ReadsTheSame(state.boardModel, now, then) || !ReadsTheSame(before, now, then))
        return false;
    state.definitions = std::move(kept);
    return true;
}

}
