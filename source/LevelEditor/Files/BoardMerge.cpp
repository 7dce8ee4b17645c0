#include "LevelEditor/Files/BoardMerge.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/BoardLegend.h"

#include <algorithm>

namespace LevelEditor {

namespace {

constexpr std::string_view Board = "boardModel", Definitions = "definitions";

// The main asset of a file has an empty key.
Dictionary FieldsOf(const Dictionary &file, std::string_view key) {
    const Value *const part = key.empty() ? nullptr : file.Find(key);
    return key.empty() ? file : part && part->IsDictionary() ? part->AsDictionary() : Dictionary();
}

// The links between belts, which name cells of the board.
std::map<std::string, Value> LinksIn(const Dictionary &file, const Dictionary &state) {
    std::map<std::string, Value> links;
    for (const Value &definition : state[Definitions].AsList()) {
        if (!definition.IsText() || !definition.AsText().starts_with('#'))
            continue;
        const Dictionary part = FieldsOf(file, definition.AsText());
        if (part.Has("type") && part["type"] == Value("MatchGame.ConveyorBeltConfigDefinition"))
            links.emplace(definition.AsText(), part);
    }
    return links;
}

// A board as its file's content has it.
class Drawing {
public:
    Drawing(AssetLoader &loader, const Dictionary &file, const Dictionary &state)
        : board(state[Board].AsDictionary()), links(LinksIn(file, state)) {
        AddRows(board["tileRows"]);
        for (const Value &layer : board["layers"].AsList())
            AddRows(layer);
        for (const Value &definition : state[Definitions].AsList()) {
            if (!definition.IsText() || definition.AsText().starts_with('#'))
                continue;
            const Ref<DataAsset> asset = loader.Load(definition.AsText());
            if (const auto *const legend = dynamic_cast<const MatchGame::BoardLegend *>(asset.Get()))
                legend->AddTo(legends);
        }
    }

    bool IsDrawnAs(const Drawing &other) const { return layers == other.layers && links == other.links; }

    // Not where the board has grown or shrunk, nor where all that stands on it was moved.
    bool HasSamePlaces(const Drawing &before) const {
        const Vector2Int size = Size();
        if (size != before.Size())
            return false;
        const int32_t unmoved = CountSame(before, Vector2Int::Zero);
        for (int32_t y = 1 - size.y; y < size.y; ++y) {
            for (int32_t x = 1 - size.x; x < size.x; ++x) {
                if (CountSame(before, {x, y}) > unmoved)
                    return false;
            }
        }
        return true;
    }

    // Whether the rows that come from one side still say what they said there. A letter that was there before both is
    // the same one, also when somebody has changed what it stands for.
    bool ReadsAs(const Drawing &side, const Drawing &before) const {
        for (size_t layer = 0; layer < std::min(layers.size(), side.layers.size()); ++layer) {
            const std::string_view letters = layer == 0 ? "tiles" : "blocks";
            const Rows &rows = layers[layer], &rowsThere = side.layers[layer];
            for (size_t row = 0; row < std::min(rows.size(), rowsThere.size()); ++row) {
                const auto isSame = [&](char32_t character) {
                    const std::string letter = ToUtf8(std::u32string(1, character));
                    return (before.FindOwn(letters, letter) && FindOwn(letters, letter)) ||
                           MeansSame(side, letters, letter);
                };
                if (rows[row] == rowsThere[row] && !std::ranges::all_of(rows[row], isSame))
                    return false;
            }
        }
        return true;
    }

    // For whoever has to choose.
    std::string Summary(const Drawing &before) const {
        int32_t changed = 0;
        for (size_t layer = 0; layer < layers.size(); ++layer) {
            for (size_t row = 0; row < layers[layer].size(); ++row)
                changed += layer >= before.layers.size() || row >= before.layers[layer].size() ||
                           layers[layer][row] != before.layers[layer][row];
        }
        return Format("{0}x{1} cells, new rows: {2}", Size().x, Size().y, changed);
    }

private:
    using Rows = std::vector<std::u32string>;

    void AddRows(const Value &texts) {
        Rows &rows = layers.emplace_back();
        for (const Value &text : texts.AsList())
            rows.push_back(ToUtf32(text.AsText()));
    }

    Vector2Int Size() const {
        Vector2Int size;
        for (const Rows &rows : layers) {
            size.y = std::max(size.y, int32_t(rows.size()));
            for (const std::u32string &row : rows)
                size.x = std::max(size.x, int32_t(row.size()));
        }
        return size;
    }

    // How many cells show something that stood there before, or so far from there.
    int32_t CountSame(const Drawing &before, const Vector2Int &way) const {
        int32_t count = 0;
        for (size_t layer = 0; layer < std::min(layers.size(), before.layers.size()); ++layer) {
            const Rows &rows = layers[layer], &rowsBefore = before.layers[layer];
            for (int32_t y = std::max(0, way.y); y < std::min(std::ssize(rows), std::ssize(rowsBefore) + way.y); ++y) {
                const std::u32string &row = rows[size_t(y)], &rowBefore = rowsBefore[size_t(y - way.y)];
                for (int32_t x = std::max(0, way.x); x < std::min(std::ssize(row), std::ssize(rowBefore) + way.x); ++x)
                    count += row[size_t(x)] != U'.' && row[size_t(x)] == rowBefore[size_t(x - way.x)];
            }
        }
        return count;
    }

    const Value *FindOwn(std::string_view letters, const std::string &letter) const {
        return board[letters].AsDictionary().Find(letter);
    }

    bool MeansSame(const Drawing &other, std::string_view letters, const std::string &letter) const {
        const Value *const own = FindOwn(letters, letter), *const others = other.FindOwn(letters, letter);
        if (own || others)
            return own && others && *own == *others;
        const auto isSame = [&](const auto &legend, const auto &otherLegend) {
            const auto here = legend.find(letter), there = otherLegend.find(letter);
            return here == legend.end() || there == otherLegend.end()
                       ? (here == legend.end()) == (there == otherLegend.end())
                       : here->second == there->second;
        };
        return letters == "tiles" ? isSame(legends.tiles, other.legends.tiles)
                                  : isSame(legends.blocks, other.legends.blocks);
    }

    const Dictionary board;
    const std::map<std::string, Value> links;
    // The tiles come first.
    std::vector<Rows> layers;
    MatchGame::StoredBoard legends;
};

bool IsBoard(const Dictionary &fields) {
    const Value *const board = fields.Find(Board);
    return board && board->IsDictionary() && board->AsDictionary().Has("tileRows") && fields.Has(Definitions);
}

constexpr struct {
    std::string_view number, type, field;
} numberedLists[]{{"FactoryId", "MatchGame.FactoriesConfigDefinition", "factories"},
                  {"SequenceId", "MatchGame.RotateBreakerConfigDefinition", "sequenceList"},
                  {"GoalContainerId", "MatchGame.GoalContainerConfigDefinition", "goalDetectors"},
                  {"AbstractsId", "MatchGame.AbstractsConfig", "abstractsBlockerDefinitions"}};

template <typename Change>
void ChangeBelow(const Value &tree, std::string_view number, const Change &change) {
    if (tree.IsList()) {
        for (const Value &item : tree.AsList())
            ChangeBelow(item, number, change);
    } else if (tree.IsDictionary()) {
        const Dictionary fields = tree.AsDictionary();
        const Value *const key = fields.Find("key");
        if (key && *key == Value(number) && fields.Has("value"))
            return fields.Set("value", change(fields["value"]));
        for (const auto &[name, value] : fields)
            ChangeBelow(value, number, change);
    }
}

// Blocks refer to entries of these lists by place. As long as files are brought together, they name them instead.
class Entries {
public:
    Entries(AssetLoader &loader, const Dictionary &file) {
        for (const auto &[key, value] : file) {
            if (key.starts_with('#') && IsBoard(FieldsOf(file, key)))
                AddLists(loader, file, std::string(key));
        }
        if (IsBoard(file))
            AddLists(loader, file, "");
    }

    bool operator==(const Entries &) const = default;

    Dictionary NamedIn(const Dictionary &file) const {
        return Change(file, [](const Value &place, const List &entries, const Place &) {
            const auto number = size_t(Convert<int32_t>(place));
            return number < entries.Count() && !entries[number].IsNull() ? entries[number] : place;
        });
    }
    // The sides know what isn't in these lists any more.
    Dictionary NumberedIn(const Dictionary &file, const Entries &here, const Entries &there) const {
        Entries all = *this;
        for (const Entries *const side : {&here, &there}) {
            for (const auto &[list, entries] : side->lists)
                all.lists.try_emplace(list, List());
        }
        return all.Change(file, [&](const Value &entry, const List &entries, const Place &list) {
            if (entry.IsNumber())
                return entry;
            int32_t place = PlaceIn(entries, entry);
            // A way to turn is changed where it stands.
            for (const Entries *const side : {&here, &there}) {
                const auto known = side->lists.find(list);
                if (place < 0 && entry.IsDictionary() && known != side->lists.end())
                    place = PlaceIn(known->second.AsList(), entry);
            }
            return Value(place);
        });
    }

private:
    // A board and a kind of number.
    using Place = std::pair<std::string, std::string>;

    void AddLists(AssetLoader &loader, const Dictionary &file, const std::string &board) {
        for (const Value &definition : FieldsOf(file, board)[Definitions].AsList()) {
            if (!definition.IsText())
                continue;
            const bool isOwn = definition.AsText().starts_with('#');
            const Dictionary part = isOwn ? FieldsOf(file, definition.AsText()) : Dictionary();
            const Ref<DataAsset> shared = isOwn ? nullptr : loader.Load(definition.AsText());
            for (const auto &kind : numberedLists) {
                const bool isMeant = isOwn ? part.Has("type") && part["type"] == Value(kind.type)
                                           : shared && Type::OfObject(*shared).FullName() == kind.type;
                // Of two of a kind the first one counts. What many levels share is the same for both sides.
                if (isMeant)
                    lists.try_emplace({board, std::string(kind.number)},
                                      part.Has(kind.field) ? part[kind.field] : Value(List()));
            }
        }
    }

    static int32_t PlaceIn(const List &entries, const Value &entry) {
        const auto found = std::ranges::find(entries.Items(), entry);
        return found == entries.Items().end() ? -1 : int32_t(found - entries.Items().begin());
    }

    template <typename To>
    Dictionary Change(const Dictionary &file, const To &to) const {
        const Dictionary changed = Value(file).Clone().AsDictionary();
        for (const auto &[list, entries] : lists) {
            const auto change = [&](const Value &place) { return to(place, entries.AsList(), list); };
            if (const Dictionary state = FieldsOf(changed, list.first); IsBoard(state))
                ChangeBelow(state[Board], list.second, change);
            // Spawners bring blocks, too. Of several boards in a file, all have the same lists.
            for (const auto &[key, part] : changed) {
                if (key.starts_with('#') && !IsBoard(FieldsOf(changed, key)) &&
                    list.first == lists.begin()->first.first)
                    ChangeBelow(part, list.second, change);
            }
        }
        return changed;
    }

    std::map<Place, Value> lists;
};

// Where a list has moved, blocks name the entry that they had without a word. That is no change: where one side names
// it, all do.
void NameAlike(AssetLoader &loader, const std::array<Value, 3> &sides) {
    if (std::ranges::all_of(sides, &Value::IsList)) {
        const List lists[]{sides[0].AsList(), sides[1].AsList(), sides[2].AsList()};
        const size_t count = lists[0].Count();
        for (size_t i = 0; i < count && lists[1].Count() == count && lists[2].Count() == count; ++i)
            NameAlike(loader, {lists[0][i], lists[1][i], lists[2][i]});
    }
    if (!std::ranges::all_of(sides, &Value::IsDictionary))
        return;
    const Dictionary blocks[]{sides[0].AsDictionary(), sides[1].AsDictionary(), sides[2].AsDictionary()};
    for (const auto &[key, value] : blocks[0]) {
        if (blocks[1].Has(key) && blocks[2].Has(key))
            NameAlike(loader, {value, blocks[1][key], blocks[2][key]});
    }
    const Value *const kind = blocks[0].Find("blockDefinition");
    const auto isAlike = [&](const Dictionary &block) {
        return kind && kind->IsText() && block.Has("dataFields") && block.Has("blockDefinition") &&
               block["blockDefinition"] == *kind;
    };
    if (!std::ranges::all_of(blocks, isAlike))
        return;
    for (const auto &list : numberedLists) {
        const auto isNamed = [&](const Dictionary &block) {
            return std::ranges::any_of(block["dataFields"].AsList().Items(), [&](const Value &field) {
                return field.AsDictionary()["key"] == Value(list.number);
            });
        };
        if (std::ranges::none_of(blocks, isNamed))
            continue;
        int32_t usual = 0;
        if (const auto definition = loader.Load<MatchGame::BlockDefinition>(kind->AsText())) {
            for (const MatchGame::BlockDataField &field : definition->dataFields)
                usual = NameOf(field.key) == list.number ? field.value : usual;
        }
        for (const Dictionary &block : blocks) {
            if (!isNamed(block))
                block["dataFields"].AsList().Add(Dictionary{{"key", list.number}, {"value", usual}});
        }
    }
}

// What both have of a list that both have changed. Blocks name their entries by then, so any order is right.
List Unite(const List &before, const List &here, const List &there) {
    const auto has = [](const List &list, const Value &entry) { return std::ranges::count(list.Items(), entry) > 0; };
    const auto &[first, second] = Value(here) == Value(before) ? std::tie(there, here) : std::tie(here, there);
    List all;
    for (const Value &entry : first.Items()) {
        if (has(second, entry) || !has(before, entry))
            all.Add(entry);
    }
    for (const Value &entry : second.Items()) {
        if (!entry.IsNull() && !has(before, entry) && !has(first, entry))
            all.Add(entry);
    }
    return all;
}

// None where the part of the file is something else.
std::optional<List> ListIn(const Dictionary &file, std::string_view part, const auto &kind) {
    const Dictionary fields = FieldsOf(file, part);
    const bool isList = !part.empty() && fields.Has("type") && fields["type"] == Value(kind.type);
    return isList && fields.Has(kind.field) ? std::optional(fields[kind.field].AsList()) : std::nullopt;
}

void UniteLists(const Dictionary &before, const Dictionary &here, const Dictionary &there) {
    for (const auto &[key, part] : before) {
        for (const auto &kind : numberedLists) {
            const auto former = ListIn(before, key, kind), mine = ListIn(here, key, kind),
                       theirs = ListIn(there, key, kind);
            // A way to turn is changed where it stands.
            if (!former || !mine || !theirs || kind.number == "SequenceId")
                continue;
            const List all = Unite(*former, *mine, *theirs);
            FieldsOf(here, key).Set(kind.field, all);
            FieldsOf(there, key).Set(kind.field, all);
        }
    }
}

// Somebody may have given a block what the other one has taken from the list.
void AddNamed(const Dictionary &merged) {
    for (const auto &[key, part] : merged) {
        for (const auto &kind : numberedLists) {
            std::optional<List> entries = ListIn(merged, key, kind);
            if (!entries)
                continue;
            ChangeBelow(merged, kind.number, [&](const Value &entry) {
                if (entry.IsText() && !std::ranges::count(entries->Items(), entry))
                    entries->Add(entry);
                return entry;
            });
        }
    }
}

// Who lost may have deleted parts that the winner's board refers to.
Dictionary WithoutGoneParts(Dictionary merged, const Dictionary &before, const std::vector<std::string> &boards) {
    for (const auto &[key, value] : before) {
        if (key.starts_with('#') && !merged.Has(key))
            merged = WithoutReferences(merged, std::string(key)).AsDictionary();
    }
    for (const std::string &key : boards) {
        List definitions;
        for (const Value &definition : FieldsOf(merged, key)[Definitions].AsList()) {
            if (!definition.IsNull())
                definitions.Add(definition);
        }
        FieldsOf(merged, key).Set(Definitions, definitions);
    }
    return merged;
}

Dictionary MergeDrawings(AssetLoader &loader, const Dictionary &before, const Dictionary &wanted,
                         const Dictionary &found, std::vector<ContentConflict> &conflicts,
                         std::optional<ConflictWinner> winner) {
    const bool isFoundWinner = winner == ConflictWinner::Found;
    const auto merge = [&](const Dictionary &now, const Dictionary &there, bool isFoundRight) {
        conflicts.clear();
        return ApplyChanges(before, now, there, &conflicts,
                            isFoundRight ? ConflictWinner::Found : ConflictWinner::Wanted)
            .AsDictionary();
    };
    // The question must be the same one, whatever the answer.
    const Dictionary other = merge(wanted, found, !isFoundWinner), merged = merge(wanted, found, isFoundWinner);

    std::vector<std::string> keys{""}, boards;
    for (const auto &[key, value] : before) {
        if (key.starts_with('#'))
            keys.emplace_back(key);
    }
    std::vector<ContentConflict> wholeBoards;
    for (const std::string &key : keys) {
        const auto isBoardIn = [&](const Dictionary &file) { return IsBoard(FieldsOf(file, key)); };
        if (!isBoardIn(before) || !isBoardIn(wanted) || !isBoardIn(found) || !isBoardIn(merged) || !isBoardIn(other))
            continue;
        const auto drawingIn = [&](const Dictionary &file) { return Drawing(loader, file, FieldsOf(file, key)); };
        const Drawing first = drawingIn(before), here = drawingIn(wanted), there = drawingIn(found);
        const bool isDrawnHere = !here.IsDrawnAs(first), isDrawnThere = !there.IsDrawnAs(first);
        const auto isSound = [&](const Dictionary &file) {
            const Drawing both = drawingIn(file);
            return both.ReadsAs(here, first) && both.ReadsAs(there, first);
        };
        if ((!isDrawnHere || !isDrawnThere || (here.HasSamePlaces(first) && there.HasSamePlaces(first))) &&
            isSound(merged) && isSound(other))
            continue;
        if (winner == ConflictWinner::Wanted && !isDrawnHere && isDrawnThere)
            throw InvalidOperationError("Somebody else has drawn on the board with letters that would change");
        boards.push_back(key);
        wholeBoards.push_back(
            {key.empty() ? "The whole board" : key + ", the whole board", here.Summary(first), there.Summary(first)});
    }
    if (boards.empty())
        return merged;

    // Who loses hasn't changed it.
    const Dictionary loser = Value(isFoundWinner ? wanted : found).Clone().AsDictionary();
    for (const std::string &key : boards) {
        for (const std::string_view field : {Board, Definitions})
            FieldsOf(loser, key).Set(field, FieldsOf(before, key)[field]);
        for (const auto &[name, links] : LinksIn(before, FieldsOf(before, key)))
            loser.Set(name, links);
    }
    const Dictionary chosen = isFoundWinner ? merge(loser, found, true) : merge(wanted, loser, false);
    conflicts.insert(conflicts.begin(), wholeBoards.begin(), wholeBoards.end());
    return WithoutGoneParts(Value(chosen).Clone().AsDictionary(), before, boards);
}

}

void ForgetGoneEntries(const Dictionary &file) {
    for (const auto &list : numberedLists)
        ChangeBelow(file, list.number, [](const Value &place) {
            return place.IsNumber() && Convert<int32_t>(place) < -1 ? Value(-1) : place;
        });
}

Dictionary MergeWithBoards(AssetLoader &loader, const Dictionary &before, const Dictionary &wanted,
                           const Dictionary &found, std::vector<ContentConflict> &conflicts,
                           std::optional<ConflictWinner> winner) {
    const Entries here(loader, wanted), there(loader, found);
    if (here == there)
        return MergeDrawings(loader, before, wanted, found, conflicts, winner);
    const std::array<Value, 3> sides{Value(before).Clone(), Value(wanted).Clone(), Value(found).Clone()};
    NameAlike(loader, sides);
    const Dictionary first = Entries(loader, before).NamedIn(sides[0].AsDictionary()),
                     mine = here.NamedIn(sides[1].AsDictionary()), theirs = there.NamedIn(sides[2].AsDictionary());
    UniteLists(first, mine, theirs);
    const Dictionary merged = MergeDrawings(loader, first, mine, theirs, conflicts, winner);
    AddNamed(merged);
    return Entries(loader, merged).NumberedIn(merged, here, there);
}

}
