/*
 * Merges two changed versions of a file with the version that both began with, where the file has
 * boards drawn as rows of letters. MergeWithBoards works on clones and first brings the versions
 * to the same entry numbers, then to the same letters, because the later comparisons go by equal
 * content. MergeDrawings then splits the rows into single letters, merges them cell by cell, and
 * asks about a board as a whole where such a merge wouldn't make sense. At the end, references to
 * removed parts and the goals' counts are put right, and the caller's compute function has the
 * last word. Dictionary and List are handles: a const one can still be written through, and most
 * helpers change their arguments in this way.
 */
#include "LevelEditor/Files/BoardMerge.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "MatchGame/Board/BoardLegend.h"

#include <algorithm>
#include <array>
#include <ranges>
#include <set>

namespace LevelEditor {

namespace {

constexpr std::string_view Board = "boardModel", Definitions = "definitions";

// The main asset of a file has an empty key.
Dictionary FieldsOf(const Dictionary &file, std::string_view key) {
    // A part that is found shares its content with the file, so that a Set on the result changes
    // the file. For a missing part the result is a new, empty dictionary: it can be read without a
    // check, but what is set on it gets lost.
    const Value *const part = key.empty() ? nullptr : file.Find(key);
    return key.empty() ? file : part && part->IsDictionary() ? part->AsDictionary() : Dictionary();
}

// The links between belts, which name cells of the board.
std::map<std::string, Value> LinksIn(const Dictionary &file, const Dictionary &state) {
    std::map<std::string, Value> links;
    for (const Value &definition : state[Definitions].AsList()) {
        // Definitions that are assets of their own are named by path and skipped; a leading '#'
        // marks a part of this file.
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
        // The tiles must be added before the layers: ReadsAs takes layer 0 for tiles and all
        // others for blocks.
        AddRows(board["tileRows"]);
        for (const Value &layer : board["layers"].AsList())
            AddRows(layer);
        for (const Value &definition : state[Definitions].AsList()) {
            if (!definition.IsText())
                continue;
            const bool isPart = definition.AsText().starts_with('#');
            // Parts are read from the given content and not through the loader, because the
            // versions that are compared can differ in them.
            const Ref<DataAsset> asset = isPart ? nullptr : loader.Load(definition.AsText());
            // Legends are gathered in the order of the definitions. Of the other definitions,
            // emplace keeps the first one of a type and ignores later ones, which is what
            // BringsOthersThan counts on.
            if (const auto *const legend = dynamic_cast<const MatchGame::BoardLegend *>(asset.Get()))
                legend->AddTo(legends);
            else if (asset)
                firstOfKind.emplace(Type::OfObject(*asset).FullName(), definition);
            else if (const Dictionary part = FieldsOf(file, definition.AsText()); isPart && part.Has("type"))
                firstOfKind.emplace(part["type"].AsText(), definition);
        }
    }

    // Changed letters, legends or other definitions don't count as drawing. They are left to
    // ReadsAs and BringsOthersThan.
    bool IsDrawnAs(const Drawing &other) const { return layers == other.layers && links == other.links; }

    // Not where the board has grown or shrunk, nor where all that stands on it was moved.
    bool HasSamePlaces(const Drawing &before) const {
        // The size is that of the largest layer and the longest row, so a change within these
        // bounds passes this test.
        const Vector2Int size = Size();
        if (size != before.Size())
            return false;
        // Tries each shift at which the two boards still overlap, and takes the board for moved if
        // one of them explains more cells than no shift does. With "AB.." before and ".AB." now,
        // nothing matches in place, but two cells do at x = 1, so it was moved. A tie counts as
        // not moved.
        const int32_t unmoved = CountSame(before, Vector2Int::Zero);
        for (int32_t y = 1 - size.y; y < size.y; ++y) {
            for (int32_t x = 1 - size.x; x < size.x; ++x) {
                if (CountSame(before, {x, y}) > unmoved)
                    return false;
            }
        }
        return true;
    }

    // Whether the letters that come from one side still say what they said there. A letter that was there before both
    // is the same one, also when somebody has changed what it stands for.
    bool ReadsAs(const Drawing &side, const Drawing &before) const {
        for (size_t layer = 0; layer < std::min(layers.size(), side.layers.size()); ++layer) {
            const std::string_view letters = layer == 0 ? "tiles" : "blocks";
            const Rows &rows = layers[layer], &rowsThere = side.layers[layer];
            for (size_t row = 0; row < std::min(rows.size(), rowsThere.size()); ++row) {
                // A letter that the board itself defined before and still defines passes without a
                // look at its content. Any other letter must have the same meaning here and on
                // that side.
                const auto isSame = [&](char32_t character) {
                    const std::string letter = ToUtf8(std::u32string(1, character));
                    return (before.FindOwn(letters, letter) && FindOwn(letters, letter)) ||
                           MeansSame(side, letters, letter);
                };
                for (size_t x = 0; x < std::min(rows[row].size(), rowsThere[row].size()); ++x) {
                    // Cells where the letter differs from that side's came from elsewhere, and
                    // aren't this side's concern.
                    if (rows[row][x] == rowsThere[row][x] && !isSame(rows[row][x]))
                        return false;
                }
            }
        }
        return true;
    }

    // Blocks refer to configurations by place, and of two of a kind only the first one counts. So each side may bring
    // some, but not both one of a kind.
    bool BringsOthersThan(const Drawing &side, const Drawing &before) const {
        // A definition clashes if both sides have one of its type, each differs from the former
        // first one, and they differ from each other. If no side had one before, the former one is
        // an empty Value, so two different new ones clash, while the same new one on both sides
        // doesn't.
        return std::ranges::any_of(firstOfKind, [&](const auto &own) {
            const auto there = side.firstOfKind.find(own.first), known = before.firstOfKind.find(own.first);
            const Value former = known == before.firstOfKind.end() ? Value() : known->second;
            return own.second != former && there != side.firstOfKind.end() && there->second != former &&
                   there->second != own.second;
        });
    }

    // For something new on the board.
    bool IsFree(std::string_view letters, const std::string &letter) const {
        // The board's own letters and those of the shared legends are both taken. Tiles and blocks
        // have separate alphabets, so a letter used for a tile can still be free for a block.
        return !FindOwn(letters, letter) &&
               !(letters == "tiles" ? legends.tiles.contains(letter) : legends.blocks.contains(letter));
    }

    // For whoever has to choose.
    std::string Summary(const Drawing &before) const {
        // Counts rows that are new or differ, in each layer separately: the same row changed in
        // two layers counts twice. Rows that were removed don't count.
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

    // Adds a layer even if it has no rows, so that the layers' numbers stay the same as in the
    // content. In UTF-32 one index is one character, and so one cell.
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
        // Compares the cell at (x, y) with the former one at (x - way.x, y - way.y). With a way of
        // {1, 0}, the cell in column 1 is compared with the former column 0. The loops begin at
        // the way, or at 0 if it is negative, to stay inside both boards.
        int32_t count = 0;
        for (size_t layer = 0; layer < std::min(layers.size(), before.layers.size()); ++layer) {
            const Rows &rows = layers[layer], &rowsBefore = before.layers[layer];
            for (int32_t y = std::max(0, way.y); y < std::min(std::ssize(rows), std::ssize(rowsBefore) + way.y); ++y) {
                const std::u32string &row = rows[size_t(y)], &rowBefore = rowsBefore[size_t(y - way.y)];
                // Empty cells, drawn as '.', don't count. Otherwise a sparse board would seem to
                // match at almost any shift.
                for (int32_t x = std::max(0, way.x); x < std::min(std::ssize(row), std::ssize(rowBefore) + way.x); ++x)
                    count += row[size_t(x)] != U'.' && row[size_t(x)] == rowBefore[size_t(x - way.x)];
            }
        }
        return count;
    }

    const Value *FindOwn(std::string_view letters, const std::string &letter) const {
        return board[letters].AsDictionary().Find(letter);
    }

    // A board's own letter comes before the legends. So if just one side defines the letter
    // itself, the meanings differ, whatever the legends say. A letter that neither board nor
    // either legend knows counts as the same.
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
    // What the legends among the definitions contribute. The board's own letters aren't in here:
    // FindOwn looks them up.
    MatchGame::StoredBoard legends;
    // The other definitions.
    std::map<std::string, Value, std::less<>> firstOfKind;
};

bool IsBoard(const Dictionary &fields) {
    const Value *const board = fields.Find(Board);
    return board && board->IsDictionary() && board->AsDictionary().Has("tileRows") && fields.Has(Definitions);
}

// By key.
std::vector<std::string> BoardsIn(const Dictionary &file) {
    // The main asset, if it is a board, comes first with its empty key. Of the rest, keys without
    // a leading '#' are fields of the main asset and not parts.
    std::vector<std::string> boards;
    if (IsBoard(file))
        boards.emplace_back();
    for (const auto &[key, part] : file) {
        if (key.starts_with('#') && IsBoard(FieldsOf(file, key)))
            boards.emplace_back(key);
    }
    return boards;
}

using Letters = std::map<std::string, std::string, std::less<>>;

void RenameLetters(const Dictionary &board, std::string_view letters, const Letters &renamed) {
    // Letters that this board doesn't define itself keep their names, even if `renamed` has them:
    // there they come from a legend and mean something else.
    const Dictionary known = FieldsOf(board, letters), now;
    const auto nameOf = [&](std::string_view letter) {
        const auto found = known.Has(letter) ? renamed.find(letter) : renamed.end();
        return found == renamed.end() ? std::string(letter) : found->second;
    };
    // Each letter is looked up once, in the old text, so two letters can also trade names: with A
    // to B and B to A, "AB" becomes "BA". Renaming them one after the other would make them one
    // letter.
    const auto renameIn = [&](const List &rows) {
        for (Value &row : rows.Items()) {
            std::string text;
            for (const char32_t letter : ToUtf32(row.AsText()))
                text += nameOf(ToUtf8(std::u32string(1, letter)));
            row = text;
        }
    };
    // Tile letters stand only in tileRows and block letters only in the layers. An equal letter in
    // the other place must not be touched.
    if (letters == "tiles")
        renameIn(board["tileRows"].AsList());
    for (const Value &layer : letters == "tiles" ? List() : board["layers"].AsList())
        renameIn(layer.AsList());
    for (const auto &[letter, content] : known)
        now.Set(nameOf(letter), content);
    board.Set(letters, now);
}

// Two may have taken one free letter for something new. The editor's is then the one that the file has for it, or a new
// one.
void TakeLettersOf(AssetLoader &loader, const Dictionary &found, const Dictionary &before, const Dictionary &wanted) {
    for (const std::string &key : BoardsIn(found)) {
        // A board that one version lacks has no letters to be matched, and a Drawing of it
        // couldn't be made.
        if (!IsBoard(FieldsOf(before, key)) || !IsBoard(FieldsOf(wanted, key)))
            continue;
        const Drawing here(loader, wanted, FieldsOf(wanted, key)), there(loader, found, FieldsOf(found, key));
        for (const std::string_view letters : {"blocks", "tiles"}) {
            const auto ownIn = [&](const Dictionary &side) {
                return FieldsOf(FieldsOf(FieldsOf(side, key), Board), letters);
            };
            const Dictionary theirs = ownIn(found);
            Letters renamed;
            // The search goes on where the last one ended, so no letter is given out twice,
            // although IsFree doesn't know of those just chosen. If A is a letter of this board
            // and B is in the others' legend, the first free one is C, and the next search begins
            // at D.
            char32_t next = U'A';
            const auto takeFree = [&] {
                for (;; ++next) {
                    const std::string letter = ToUtf8(std::u32string(1, next));
                    if (IsLetter(next) && here.IsFree(letters, letter) && there.IsFree(letters, letter))
                        return ++next, letter;
                }
            };
            for (const auto &[letter, content] : ownIn(wanted)) {
                // There is no clash if the others don't define the letter, or define it with the
                // same content.
                if (!theirs.Has(letter) || theirs[letter] == content)
                    continue;
                const auto same =
                    std::find_if(theirs.begin(), theirs.end(), [&](const auto &each) { return each.value == content; });
                // If the file has the same content under another letter, that letter is used.
                // Otherwise a new one is taken, but only for a letter that wasn't there before: a
                // known letter with changed content keeps its name, so that the merge sees it as a
                // change of that letter.
                if (same != theirs.end())
                    renamed.emplace(letter, (*same).key);
                else if (!ownIn(before).Has(letter))
                    renamed.emplace(letter, takeFree());
            }
            // The former version is renamed as well. Otherwise the merge would take the new name
            // for a change in each cell that has the letter.
            for (const Dictionary &side : renamed.empty() ? std::vector<Dictionary>() : std::vector{before, wanted})
                RenameLetters(FieldsOf(side, key)[Board].AsDictionary(), letters, renamed);
        }
    }
}

// `number` is the key under which blocks store the place of an entry, `type` is the type of the
// part that has the list, and `field` is the list's name in that part.
constexpr struct {
    std::string_view number, type, field;
} numberedLists[]{{"FactoryId", "MatchGame.FactoriesConfigDefinition", "factories"},
                  {"SequenceId", "MatchGame.RotateBreakerConfigDefinition", "sequenceList"},
                  {"GoalContainerId", "MatchGame.GoalContainerConfigDefinition", "goalDetectors"},
                  {"AbstractsId", "MatchGame.AbstractsConfig", "abstractsBlockerDefinitions"}};

// Looks at any depth for dictionaries whose "key" is this number's name, and replaces their
// "value" in place with what `change` returns. For example, {"key": "FactoryId", "value": 1} calls
// change(1). The search doesn't go below such a dictionary.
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

// None where the part of the file is something else.
List ListIn(const Dictionary &file, std::string_view part, const auto &kind) {
    const Dictionary fields = FieldsOf(file, part);
    // The main asset, with its empty key, is never such a part. The result is null and not an
    // empty list if there is none: callers need the difference, because an existing list without
    // entries still takes part in the merge.
    const bool isList = !part.empty() && fields.Has("type") && fields["type"] == Value(kind.type);
    return isList && fields.Has(kind.field) ? fields[kind.field].AsList() : List(nullptr);
}

// Two have created the part of a file: what both begin with was there.
Dictionary BeginningOf(const Dictionary &here, const Dictionary &there, std::string_view list) {
    Dictionary common;
    for (const auto &[name, value] : here) {
        if (there.Has(name) && there[name] == value)
            common.Set(name, value);
    }
    const List mine = here[list].AsList(), theirs = there[list].AsList(), entries;
    // Stops at the first entry that differs: of [a, b, c] and [a, b, d], [a, b] is taken as the
    // former list. So c and d both count as new, and each gets a place of its own.
    while (entries.Count() < std::min(mine.Count(), theirs.Count()) && mine[entries.Count()] == theirs[entries.Count()])
        entries.Add(mine[entries.Count()]);
    common.Set(list, entries);
    return common;
}

// What was removed has left its place so. A way to turn has neither a name nor directions then.
bool IsEmpty(const Value &entry) {
    const Dictionary turn = entry.IsDictionary() ? entry.AsDictionary() : Dictionary(nullptr);
    return entry.IsNull() || (turn && turn["name"] == Value("") && turn["sequence"].AsList().IsEmpty());
}

// Where the entries stand in the others' list. They have kept their places, unless somebody has moved them in the text;
// those that have none any more come last.
ListPlaces FindPlaces(const List &entries, const List &theirs, ListPlaces places) {
    // `places` has what the last merge found, or nothing. Entries without a known place are first
    // expected at their own index.
    for (size_t place = places.size(); place < entries.Count(); ++place)
        places.push_back(place);
    std::set<size_t> taken;
    std::vector<size_t> missing, changed;
    for (size_t i = 0; i < entries.Count(); ++i) {
        // Entries that still stand where expected claim their places before anything is searched
        // for. An empty entry keeps its place unseen, since by its content it could be mistaken
        // for any other empty one.
        if (places[i] < theirs.Count() && (IsEmpty(entries[i]) || theirs[places[i]] == entries[i]))
            taken.insert(places[i]);
        else
            missing.push_back(i);
    }
    for (const size_t i : missing) {
        size_t place = 0;
        while (place < theirs.Count() && (theirs[place] != entries[i] || taken.contains(place)))
            ++place;
        if (place < theirs.Count())
            taken.insert(places[i] = place);
        else
            changed.push_back(i);
    }
    // These entries are nowhere in the others' list as they were. If the expected place is still
    // free, the others have changed the entry there; if not, it is added to their list. With [a,
    // b] here and [x, a] there, a is found at 1, so b can't stay at 1 and goes to 2: their list
    // becomes [x, a, b]. This must come after the search, or b would take the place of a.
    for (const size_t i : changed) {
        if (places[i] < theirs.Count() && taken.insert(places[i]).second)
            continue;
        places[i] = theirs.Count();
        theirs.Add(entries[i]);
    }
    return places;
}

// Goes through ChangeBelow to count, and writes back each value as it was. `place` must be in the
// numbering that this version has at that moment.
int32_t CountUses(const Dictionary &file, std::string_view number, size_t place) {
    int32_t uses = 0;
    ChangeBelow(file, number, [&](const Value &value) {
        uses += Convert<int32_t>(value) == int32_t(place);
        return value;
    });
    return uses;
}

// Only the first entry with a food is ever fed. So one that both have put into the list stands there once: where the
// editor has put it in the place of another one, the others' blocks want it from there.
void GatherAddedFood(const Dictionary &found, const List &theirs, const Value &food, size_t there,
                     const ListPlaces &known) {
    for (size_t added = 0; added < theirs.Count(); ++added) {
        // A place in `known` belongs to an entry that was there before. Only what the others have
        // added is gathered.
        if (theirs[added] != food || std::ranges::count(known, added))
            continue;
        // The entry is emptied and not removed, so that later ones keep their numbers. If the
        // editor has put the food at place 1 and the others have added it at 4, place 4 becomes
        // empty and the others' blocks with a 4 get a 1.
        theirs[added] = {};
        ChangeBelow(found, "GoalContainerId", [&](const Value &value) {
            return Convert<int32_t>(value) == int32_t(added) ? Value(int32_t(there)) : value;
        });
    }
}

// Blocks refer to entries of these lists by place, and none ever moves. But what others have added stands in the file
// before what is new here: the editor's places become those of the file, and then all sides have the same ones.
void TakePlacesOf(const Dictionary &found, const Dictionary &before, const Dictionary &wanted, PlacesInFile &known) {
    // The places from the last merge serve as the first guess. `known` is built anew, so lists
    // that are no longer in both versions drop out of it.
    const PlacesInFile last = std::exchange(known, {});
    for (const auto &[key, part] : wanted) {
        for (const auto &kind : numberedLists) {
            const List mine = ListIn(wanted, key, kind), theirs = ListIn(found, key, kind);
            if (!mine || !theirs)
                continue;
            // Both have created this part, so the former version gets one made of what they have
            // in common. `former` must be read after this.
            if (!ListIn(before, key, kind))
                before.Set(key, BeginningOf(part.AsDictionary(), FieldsOf(found, key), kind.field));
            const List former = ListIn(before, key, kind);
            const auto lastPlaces = last.find(key);
            ListPlaces &places = known[std::string(key)] =
                FindPlaces(former, theirs, lastPlaces == last.end() ? ListPlaces() : lastPlaces->second);
            const bool isFood = kind.number == "GoalContainerId";
            // What is new on one side wasn't there before, nor on the other one.
            const List was, is;
            // From here on, the three lists have the file's length and numbering. A place that
            // stays null in `was` and `is` is something that the others have added.
            for (const List &side : {was, is})
                side.Resize(theirs.Count());
            for (size_t place = 0; place < former.Count(); ++place) {
                const size_t there = places[place];
                const Value &old = former[place];
                was[there] = old;
                // Should the editor's list be shorter than the former one, the missing entries
                // count as unchanged and not as removed.
                is[there] = place < mine.Count() ? mine[place] : old;
                // Somebody may have given a block what the other one has taken away.
                const int32_t uses = CountUses(before, kind.number, place);
                // If one side has emptied an entry while more blocks of the other side use it than
                // before, the entry comes back. Say one block used it before and two do now in the
                // editor's version: the others' removal is then undone. The uses in `found` are
                // counted by the file's place, as its blocks have that numbering already.
                if (IsEmpty(theirs[there]) && is[there] == old && CountUses(wanted, kind.number, place) > uses)
                    theirs[there] = old;
                if (IsEmpty(is[there]) && theirs[there] == old && CountUses(found, kind.number, there) > uses)
                    is[there] = old;
                if (isFood && !IsEmpty(is[there]) && is[there] != old && theirs[there] == old)
                    GatherAddedFood(found, theirs, is[there], there, places);
            }
            for (size_t place = former.Count(); place < mine.Count(); ++place) {
                // Both may have added the same food. The others' entry is then shared if it is new
                // on their side, still untouched on this one, and not yet taken by an earlier new
                // entry of the editor.
                const auto haveOthersPut = [&](size_t there) {
                    return isFood && !IsEmpty(mine[place]) && theirs[there] == mine[place] &&
                           theirs[there] != was[there] && is[there] == was[there] &&
                           !std::ranges::count(places | std::views::drop(former.Count()), there);
                };
                size_t there = 0;
                while (there < theirs.Count() && !haveOthersPut(there))
                    ++there;
                places.push_back(there);
                if (there < theirs.Count())
                    continue;
                // A new entry needs a place that is free on all sides, so all three lists grow.
                // With [a] before, [a, m] here and [a, t] there, m goes to place 2: `was` is [a,
                // null, null], `is` is [a, null, m], and theirs is [a, t, null].
                for (const List &side : {was, is, theirs})
                    side.Add({});
                is[there] = mine[place];
            }
            FieldsOf(before, key).Set(kind.field, was);
            FieldsOf(wanted, key).Set(kind.field, is);
            // Blocks can be renumbered only now, because CountUses above needs the editor's old
            // numbers. In the example, a block with a 1 for m now has a 2. The file's own blocks
            // already have the right numbers, and numbers outside the list, such as -1, stay as
            // they are.
            for (const Dictionary &side : {before, wanted})
                ChangeBelow(side, kind.number, [&](const Value &value) {
                    const auto place = Convert<int32_t>(value);
                    return place >= 0 && place < std::ssize(places) ? Value(int32_t(places[size_t(place)])) : value;
                });
        }
    }
}

List GoalsIn(const Dictionary &file, std::string_view key) {
    const Dictionary goals = FieldsOf(FieldsOf(file, key), "blockGoalSet");
    return goals.Has("goals") ? goals["goals"].AsList() : List();
}

// None where nobody asks for the same.
Dictionary GoalLike(const Dictionary &goal, const Dictionary &file, std::string_view key) {
    // Goals are matched by what they detect, not by their place in the list. The result is the
    // goal in the file itself, so that setting a field on it changes that file.
    for (const Value &other : GoalsIn(file, key)) {
        if (other.AsDictionary()["blockDetector"] == goal["blockDetector"])
            return other.AsDictionary();
    }
    return nullptr;
}

bool AsksForAll(const Dictionary &goal) { return goal.Has("collectAll") && goal["collectAll"] == Value(true); }

// Nobody is asked about what the game computes from a board: that is computed anew for the merged one.
void SettleComputed(const Dictionary &found, const Dictionary &before, const Dictionary &wanted) {
    // Makes the former value equal to the file's, so that the merge sees at most a change by the
    // editor, and no conflict. With 10 before, 12 in the file and 10 in the editor, all become 12.
    // With 11 in the editor, 11 stays as the only change.
    const auto settle = [](std::string_view field, const Dictionary &there, const Dictionary &was,
                           const Dictionary &is) {
        if (is[field] == was[field])
            is.Set(field, there[field]);
        was.Set(field, there[field]);
    };
    const auto fieldsOf = [](const Dictionary &file) { return FieldsOf(file, "modelPrototype"); };
    for (const std::string_view field : {"suggestedPets", "editorVersion"}) {
        if (fieldsOf(found).Has(field) && fieldsOf(before).Has(field) && fieldsOf(wanted).Has(field))
            settle(field, fieldsOf(found), fieldsOf(before), fieldsOf(wanted));
    }
    for (const std::string &key : BoardsIn(found)) {
        for (const Value &item : GoalsIn(found, key)) {
            const Dictionary there = item.AsDictionary();
            const Dictionary is = GoalLike(there, wanted, key), known = GoalLike(there, before, key);
            if (!is)
                continue;
            // For a goal that the former version lacks, a clone stands in, so that `settle` finds
            // the editor's count unchanged and takes the file's. It has to be a clone: the writes
            // to `was` must not reach `is`.
            const Dictionary was = known ? known : Value(is).Clone().AsDictionary();
            // Who no longer wants all has given a number.
            if (AsksForAll(was) && AsksForAll(is) && !AsksForAll(there))
                is.Set("count", was["count"]);
            else if (AsksForAll(is) || AsksForAll(there))
                settle("count", there, was, is);
        }
    }
}

// Who gives up "All" without typing a number means as many as there are, also on the merged board.
void CountGivenUp(const Dictionary &merged, const Dictionary &before, const Dictionary &wanted, const Dictionary &found,
                  const ComputeBoards &compute) {
    for (const std::string &key : BoardsIn(merged)) {
        for (const Value &item : GoalsIn(merged, key)) {
            const Dictionary goal = item.AsDictionary(), was = GoalLike(goal, before, key);
            // Concerns goals that asked for all before and don't any more in the merged version.
            if (!was || !AsksForAll(was) || AsksForAll(goal))
                continue;
            // Sets the goal back to "All" in a clone and lets the game count. The file itself must
            // keep the number that it has.
            const auto countOfAll = [&](const Dictionary &file) {
                const Dictionary counted = Value(file).Clone().AsDictionary();
                GoalLike(goal, counted, key).Set("collectAll", true);
                return GoalLike(goal, compute(counted), key)["count"];
            };
            // A number counts as typed if it is neither the former count nor the one that the game
            // finds on that side's board. With a former count of 10 and 12 on the side's board, an
            // 8 was typed and stays, while a 12 only came from the board; if the merged board has
            // 14, the goal gets 14. The game's count comes last, as it needs the goal to exist on
            // that side.
            const auto isTypedIn = [&](const Dictionary &side) {
                const Dictionary own = GoalLike(goal, side, key);
                return own && !AsksForAll(own) && own["count"] == goal["count"] && own["count"] != was["count"] &&
                       own["count"] != countOfAll(side);
            };
            if (!isTypedIn(wanted) && !isTypedIn(found))
                goal.Set("count", countOfAll(merged));
        }
    }
}

Dictionary WithoutPart(const Dictionary &file, const std::string &part) {
    // The definitions are built again from the untouched `file`, without the part's name, so that
    // no gap is left in the list.
    const Dictionary without = WithoutReferences(file, part).AsDictionary();
    for (const std::string &key : BoardsIn(file)) {
        List definitions;
        for (const Value &definition : FieldsOf(file, key)[Definitions].AsList()) {
            if (definition != Value(part))
                definitions.Add(definition);
        }
        FieldsOf(without, key).Set(Definitions, definitions);
    }
    return without;
}

// Names the part wherever its own version does, and where there is none now, or one of these.
Value WithReferences(const Value &value, const Value &part, const Value &inVersion, const List &otherNames) {
    // Goes through both values side by side. Where the version names the part, a null or one of
    // the other names gives way to it, but a reference that somebody has set to something else
    // stays.
    if (inVersion == part)
        return value.IsNull() || std::ranges::count(otherNames.Items(), value) ? part : value;
    if (value.IsDictionary() && inVersion.IsDictionary()) {
        Dictionary fields;
        for (const auto &[name, field] : value.AsDictionary()) {
            const Value *const known = inVersion.AsDictionary().Find(name);
            fields.Set(name, known ? WithReferences(field, part, *known, otherNames) : field);
        }
        return fields;
    }
    if (!value.IsList() || !inVersion.IsList())
        return value;
    const List items = value.AsList(), known = inVersion.AsList(), changed;
    // List items are compared by index. What stands beyond the end of the version's list is kept
    // as it is.
    for (size_t i = 0; i < items.Count(); ++i)
        changed.Add(i < known.Count() ? WithReferences(items[i], part, known[i], otherNames) : items[i]);
    return changed;
}

// `version` is the side that still has the part, and `file` the merged content, whose references
// may have been lost to the other side's removal.
Dictionary WithPartOf(const Dictionary &version, const Dictionary &file, const std::string &part) {
    const auto typeIn = [](const Dictionary &content, std::string_view key) {
        const Dictionary fields = FieldsOf(content, key);
        return fields.Has("type") ? fields["type"] : Value();
    };
    // One of its kind that this version doesn't know may be the same one, with another name and other values.
    const List otherNames;
    for (const auto &[key, fields] : file) {
        // These are parts of the same type that `file` has and the version doesn't. If the other
        // side has replaced "#a" by a "#b" of the same type, references to "#b" go back to "#a"
        // wherever the version had it.
        if (key.starts_with('#') && !version.Has(key) && typeIn(file, key) == typeIn(version, part))
            otherNames.Add(key);
    }
    const Dictionary with = WithReferences(file, part, version, otherNames).AsDictionary();
    for (const std::string &key : BoardsIn(with)) {
        const Dictionary known = FieldsOf(version, key);
        const std::span<Value> there = IsBoard(known) ? known[Definitions].AsList().Items() : std::span<Value>();
        const List definitions = FieldsOf(with, key)[Definitions].AsList();
        const auto place = std::ranges::find(there, Value(part));
        // Puts the name back at its old place, because the first definition of a kind counts. If
        // it stood at 3 and the list now has 2 entries, it goes to the end, at 2.
        if (place != there.end() && !std::ranges::count(definitions.Items(), Value(part)))
            definitions.Insert(std::min(size_t(place - there.begin()), definitions.Count()), part);
    }
    return with;
}

// With each row of its boards changed.
template <typename Change>
Dictionary WithRows(const Dictionary &file, const Change &change) {
    // Works on a clone, so the argument keeps its rows as they were.
    const Dictionary copy = Value(file).Clone().AsDictionary();
    const auto changed = [&](const Value &rows) {
        List all;
        for (const Value &row : rows.AsList())
            all.Add(change(row));
        return all;
    };
    for (const std::string &key : BoardsIn(copy)) {
        const Dictionary board = FieldsOf(copy, key)[Board].AsDictionary();
        List layers;
        for (const Value &layer : board["layers"].AsList())
            layers.Add(changed(layer));
        board.Set("layers", layers);
        board.Set("tileRows", changed(board["tileRows"]));
    }
    return copy;
}

// So that two may change one row.
Dictionary WithLettersApart(const Dictionary &file) {
    // "A.B" becomes ["A", ".", "B"]. A change of the first cell on one side and of the last on the
    // other are then changes of different list items.
    return WithRows(file, [](const Value &row) {
        List letters;
        for (const char32_t letter : ToUtf32(row.AsText()))
            letters.Add(ToUtf8(std::u32string(1, letter)));
        return letters;
    });
}
Dictionary WithLettersTogether(const Dictionary &file) {
    return WithRows(file, [](const Value &letters) {
        std::string row;
        for (const Value &letter : letters.AsList())
            row += letter.AsText();
        return row;
    });
}

// What one of them has added to the definitions of a board, or taken away, is so for both. Of two of a kind the first
// one counts: that is the level's own.
void MergeDefinitions(const Dictionary &found, const Dictionary &before, const Dictionary &wanted) {
    const auto isIn = [](const List &list, const Value &each) { return std::ranges::count(list.Items(), each) > 0; };
    for (const std::string &key : BoardsIn(found)) {
        if (!IsBoard(FieldsOf(before, key)) || !IsBoard(FieldsOf(wanted, key)))
            continue;
        const auto definitionsIn = [&](const Dictionary &side) { return FieldsOf(side, key)[Definitions].AsList(); };
        const List there = definitionsIn(found), was = definitionsIn(before), is = definitionsIn(wanted), merged;
        // If just one side has changed the list, the ordinary merge can take that side's version
        // as it is.
        if (Value(is) == Value(was) || Value(there) == Value(was))
            continue;
        // Begins with the file's list, without what the editor has removed. Entries that the
        // others have added stay.
        for (const Value &each : there) {
            if (isIn(is, each) || !isIn(was, each))
                merged.Add(each);
        }
        // Goes backwards, so that `place` is that of the next entry that both lists have, and a
        // new one goes right before it. With [p, q] before, [p, q, r] in the file and [p, n, q] in
        // the editor, n goes before q: [p, n, q, r]. Parts of the file go to the very front. What
        // the file has dropped isn't in `merged` and isn't new either, so it stays out.
        size_t place = merged.Count();
        for (const Value &each : is.Items() | std::views::reverse) {
            const auto known = std::ranges::find(merged.Items(), each);
            if (known != merged.Items().end())
                place = size_t(known - merged.Items().begin());
            else if (!isIn(was, each))
                merged.Insert(each.IsText() && each.AsText().starts_with('#') ? 0 : place, each);
        }
        // With the same list on all three sides, the merge finds nothing to decide here.
        for (const Dictionary &side : {found, before, wanted})
            FieldsOf(side, key).Set(Definitions, merged);
    }
}

// Layers and rows that are empty at the end are left out. Both may have put something there.
void FillLeftOut(const Dictionary &found, const Dictionary &before, const Dictionary &wanted) {
    using Sides = std::array<List, 3>;
    const auto fill = [](const Sides &sides, const List &empty) {
        const auto &[there, was, is] = sides;
        if (Value(there) == Value(was) || Value(is) == Value(was))
            return;
        // Fills the lists up to the longest one, the former version's too, so that what both have
        // added is compared cell by cell. Each gets its own clone of the empty list, as a shared
        // one would change everywhere at once.
        const size_t longest = std::max({there.Count(), was.Count(), is.Count()});
        for (const List &side : sides) {
            while (side.Count() < longest)
                side.Add(Value(empty).Clone());
        }
    };
    for (const std::string &key : BoardsIn(found)) {
        if (!IsBoard(FieldsOf(before, key)) || !IsBoard(FieldsOf(wanted, key)))
            continue;
        const auto listsOf = [&](std::string_view field) {
            const auto listIn = [&](const Dictionary &side) {
                return FieldsOf(FieldsOf(side, key), Board)[field].AsList();
            };
            return Sides{listIn(found), listIn(before), listIn(wanted)};
        };
        const Sides layers = listsOf("layers"), tileRows = listsOf("tileRows");
        // The former version gives the width of an empty row, the longest row of its tiles and
        // layers. With a width of 3 the row is [".", ".", "."], in the split form that
        // WithLettersApart has made.
        size_t width = 0;
        for (const Value &row : tileRows[1])
            width = std::max(width, row.AsList().Count());
        for (const Value &layer : layers[1]) {
            for (const Value &row : layer.AsList())
                width = std::max(width, row.AsList().Count());
        }
        const List emptyRow;
        while (emptyRow.Count() < width)
            emptyRow.Add(".");
        // The layers must be filled first, so that the loop below also reaches one that was left
        // out on a side. Where only one side has changed the list, nothing is filled and the
        // counts can differ, so that loop ends at the shortest.
        fill(layers, {});
        fill(tileRows, emptyRow);
        for (size_t i = 0; i < std::min({layers[0].Count(), layers[1].Count(), layers[2].Count()}); ++i)
            fill({layers[0][i].AsList(), layers[1][i].AsList(), layers[2][i].AsList()}, emptyRow);
    }
}

Dictionary MergeDrawings(AssetLoader &loader, const Dictionary &before, const Dictionary &wanted,
                         const Dictionary &found, std::vector<ContentConflict> &conflicts,
                         std::optional<ConflictWinner> winner) {
    // Without a winner, the result is the one in which the editor's version wins.
    const bool isFoundWinner = winner == ConflictWinner::Found;
    const auto merge = [&](const Dictionary &now, const Dictionary &there, bool isFoundRight) {
        // Each run replaces the conflicts of the run before, so the caller gets those of the last
        // one. That is why the run with the real winner comes second.
        conflicts.clear();
        const Dictionary first = WithLettersApart(before), mine = WithLettersApart(now),
                         theirs = WithLettersApart(there);
        MergeDefinitions(theirs, first, mine);
        FillLeftOut(theirs, first, mine);
        const Value merged = ApplyChanges(first, mine, theirs, &conflicts,
                                          isFoundRight ? ConflictWinner::Found : ConflictWinner::Wanted);
        return WithLettersTogether(merged.AsDictionary());
    };
    // The question must be the same one, whatever the answer.
    const Dictionary other = merge(wanted, found, !isFoundWinner), merged = merge(wanted, found, isFoundWinner);

    std::vector<std::string> boards;
    std::vector<ContentConflict> wholeBoards;
    for (const std::string &key : BoardsIn(before)) {
        const auto isBoardIn = [&](const Dictionary &file) { return IsBoard(FieldsOf(file, key)); };
        if (!isBoardIn(wanted) || !isBoardIn(found) || !isBoardIn(merged) || !isBoardIn(other))
            continue;
        const auto drawingIn = [&](const Dictionary &file) { return Drawing(loader, file, FieldsOf(file, key)); };
        const Drawing first = drawingIn(before), here = drawingIn(wanted), there = drawingIn(found);
        // A board that only one side has drawn on can't be torn apart by two drawings, so the
        // places and definitions needn't be compared then.
        const bool isDrawnHere = !here.IsDrawnAs(first), isDrawnThere = !there.IsDrawnAs(first);
        // The merged board must read right for both sides, since it can have cells of one and
        // letters or legends of the other.
        const auto isSound = [&](const Dictionary &file) {
            const Drawing both = drawingIn(file);
            return both.ReadsAs(here, first) && both.ReadsAs(there, first);
        };
        // Both possible results must be sound, not just the one for this winner. Otherwise the
        // answer to a conflict could turn it into another question, about the whole board.
        if ((!isDrawnHere || !isDrawnThere ||
             (here.HasSamePlaces(first) && there.HasSamePlaces(first) && !here.BringsOthersThan(there, first))) &&
            isSound(merged) && isSound(other))
            continue;
        boards.push_back(key);
        wholeBoards.push_back(
            {key.empty() ? "The whole board" : key + ", the whole board", here.Summary(first), there.Summary(first)});
    }
    if (boards.empty())
        return merged;

    // Who loses hasn't changed it.
    const Dictionary loser = Value(isFoundWinner ? wanted : found).Clone().AsDictionary();
    // The loser gets back the former board, definitions and belt links. The winner's board then
    // comes through whole, while the loser's changes elsewhere in the file are still merged.
    for (const std::string &key : boards) {
        for (const std::string_view field : {Board, Definitions})
            FieldsOf(loser, key).Set(field, FieldsOf(before, key)[field]);
        for (const auto &[name, links] : LinksIn(before, FieldsOf(before, key)))
            loser.Set(name, links);
    }
    const Dictionary chosen = isFoundWinner ? merge(loser, found, true) : merge(wanted, loser, false);
    // This must follow the merge, which clears the conflicts. The whole boards then come first,
    // before the conflicts in single fields.
    conflicts.insert(conflicts.begin(), wholeBoards.begin(), wholeBoards.end());
    return chosen;
}

}

bool HasBoard(const Dictionary &file) { return !BoardsIn(file).empty(); }

// Changes `file` in place, and only where both have the list. With 3 entries in `file` and 5 in
// `now`, those at places 3 and 4 are added; the first 3 aren't compared. The order stays, because
// blocks refer to entries by place.
void AddNewEntries(const Dictionary &file, const Dictionary &now) {
    for (const auto &[key, part] : file) {
        for (const auto &kind : numberedLists) {
            const List known = ListIn(file, key, kind), all = ListIn(now, key, kind);
            for (size_t place = known ? known.Count() : 0; known && all && place < all.Count(); ++place)
                known.Add(all[place]);
        }
    }
}

Dictionary MergeWithBoards(AssetLoader &loader, const Dictionary &before, const Dictionary &wanted,
                           const Dictionary &found, PlacesInFile &places, std::vector<ContentConflict> &conflicts,
                           std::optional<ConflictWinner> winner, const ComputeBoards &compute) {
    // The steps below write into their arguments, so they get clones. The caller's versions stay
    // as they were, and CountGivenUp still needs them so.
    const auto copy = [](const Dictionary &file) { return Value(file).Clone().AsDictionary(); };
    const Dictionary first = copy(before), mine = copy(wanted), theirs = copy(found);
    // The places come first: a letter's content can include such numbers, and TakeLettersOf finds
    // equal letters by equal content. `places` brings the result of the last merge and takes that
    // of this one.
    TakePlacesOf(theirs, first, mine, places);
    TakeLettersOf(loader, theirs, first, mine);
    SettleComputed(theirs, first, mine);
    Dictionary merged = MergeDrawings(loader, first, mine, theirs, conflicts, winner);
    // A part that one of them has taken away goes, or stays, with all that refers to it.
    for (const auto &[key, part] : first) {
        if (!key.starts_with('#') || (mine.Has(key) && theirs.Has(key)))
            continue;
        // If the part is still in the merged file, its references are restored from the side that
        // has kept it. If it is gone, those that remain are removed.
        merged = merged.Has(key) ? WithPartOf(mine.Has(key) ? mine : theirs, merged, std::string(key))
                                 : WithoutPart(merged, std::string(key));
    }
    // Takes the caller's versions and not the clones, in which SettleComputed has already evened
    // out the counts.
    CountGivenUp(merged, before, wanted, found, compute);
    return compute(merged);
}

}
